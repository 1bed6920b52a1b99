import { expect, test } from 'vitest'
import type { Id } from '@/utils/sameId'
import { readOrders } from './readOrders'

interface Order {
  id: number
  status: number
}
const pageSize = 10
const answer = <Data>(data: Data) => ({ code: 200, success: true, message: '', data })

/** A tab with the orders 1 to 100 on the phone, and what the server has by now. Answers are lost as `lost` says. */
function open(stored: Order[], lost: (call: string, times: number) => boolean = () => false) {
  const calls: string[] = []
  const ask = async <Data>(call: string, data: Data) => {
    calls.push(call)
    if (lost(call, calls.filter((one) => one === call).length)) throw new Error('lost')
    return answer(data)
  }
  const inTab = () => stored.filter(({ status }) => status === 1)
  const pages = {
    list: { rows: { value: Array.from({ length: 100 }, (_, at): Order => ({ id: at + 1, status: 1 })) } },
    pageSize,
    readPage: (page: number) => ask(`page ${page}`, inTab().slice((page - 1) * pageSize, page * pageSize)),
  }
  const read = (id: Id) => ask(`order ${id}`, stored.find((order) => order.id === id) ?? null)
  return { calls, readThem: (ids: number[]) => readOrders<Order>(ids, read, pages) }
}
const range = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, at) => from + at)
const order = (id: number, status = 1): Order => ({ id, status })

test('many orders are read by the pages on which they stand, and alone what has left them', async () => {
  // One has come on top, one has moved to another tab, and one is gone.
  const stored = [order(101), ...range(1, 100).map((id) => order(id, id === 5 ? 2 : 1))].filter(({ id }) => id !== 12)
  const { calls, readThem } = open(stored)
  const found = await readThem(range(1, 30))
  expect(range(1, 30).filter((id) => found.get(`${id}`)?.status !== 1)).toEqual([5, 12])
  expect([found.get('5')?.status, found.get('12')]).toEqual([2, null])
  expect(calls.sort()).toEqual(['order 12', 'order 5', 'page 1', 'page 2', 'page 3'])
})

test('a lost answer among many is asked for again; on a dead line the reading ends', async () => {
  const stored = range(1, 100).map((id) => order(id))
  const shaky = open(stored, (call, times) => call === 'page 7' && times === 1)
  expect((await shaky.readThem(range(1, 100))).size).toBe(100)
  expect(shaky.calls).toHaveLength(11)

  const dead = open(stored, () => true)
  await expect(dead.readThem(range(1, 100))).rejects.toThrow('lost')
  await new Promise((resolve) => setTimeout(resolve))
  expect(dead.calls).toHaveLength(12)
})
