import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { takeStock } from '../server/commerce/stock'
import { groupCategories, groupGoods } from '../server/groupBuy/goods'
import { groupBuyNamed } from '../server/groupBuy/groupBuys'
import { boxedGroupBuy } from '../server/groupBuy/sampleBoxes'
import { startServer, type RunningServer } from '../server/index'
import { call } from '../server/testing'
import { boxChange } from '@/areas/groupBuy/adjusted/changeBox'
import type { Id } from '@/utils/sameId'

let server: RunningServer
beforeEach(async () => {
  server = await startServer({ quiet: true })
})
afterEach(() => server.close())

vi.mock('@/api/client', () => ({
  async post(action: string, body: unknown, ids: Id[] = []) {
    const answer = await call(server, [action, ...ids].join('/'), body, groupBuyNamed(server.db, boxedGroupBuy).ownerId)
    if (!answer.success) throw answer.message
    return answer
  },
}))

const box = () => server.db(groupCategories).filter(({ name }) => name === '闪卡盒')[0]!
const goods = () => server.db(groupGoods).filter(({ categoryId }) => categoryId === box().id)
const prices = () => goods().map(({ price }) => price! / 100)
/** With what the popup shows by now. */
function start() {
  const { id, shopId: grouponId, name, averagePrice } = box()
  return boxChange(grouponId, { id, grouponId, name, averagePrice: averagePrice! / 100 })
}

test('a change that was cut off goes on from what the goods differed by', async () => {
  const change = start()
  server.faults.add({ path: 'grouponGoodsMaster/update', message: '稍后再试', times: 2 })
  await expect(change({ name: '闪卡盒', averagePrice: 120 })).rejects.toBe('稍后再试')
  expect(box().averagePrice).toBe(12000)
  expect(prices()).not.toEqual([108, 125, 40])

  expect(await change({ name: '闪卡盒', averagePrice: 110.5 })).toBe('')
  expect(prices()).toEqual([98.5, 115.5, 30.5])
})

test('a change that was given up is finished by the next one, but for what was repriced since', async () => {
  server.faults.add({ path: 'grouponGoodsMaster/update', message: '稍后再试', times: 3 })
  await expect(start()({ name: '闪卡盒', averagePrice: 120 })).rejects.toBe('稍后再试')
  expect([box().averagePrice, ...prices()]).toEqual([12000, 88, 105, 20])
  const [, repriced] = goods()
  repriced!.price = 13000

  expect(await start()({ name: '闪卡盒', averagePrice: 120 })).toBe('')
  expect(prices()).toEqual([108, 130, 40])
  expect(await start()({ name: '闪卡盒', averagePrice: 100 })).toBe('')
  expect(prices()).toEqual([88, 110, 20])
})

test('no average makes a goods cost less than nothing, also one that is off sale', async () => {
  expect(await start()({ name: '新名字', averagePrice: 79.99 })).toBe('均价无法低于调价')
  expect(box()).toMatchObject({ name: '闪卡盒', averagePrice: 10000 })
  expect(await start()({ name: '闪卡盒', averagePrice: 80 })).toBe('')
  expect(prices()).toEqual([68, 85, 0])
})

test('what is sold meanwhile stays sold, and a new name alone touches no goods', async () => {
  const [row, [badge]] = [box(), goods()]
  server.faults.add({ path: 'grouponGoodsMaster/update', delay: 100, times: 3 })
  const changing = start()({ name: '闪卡盒', averagePrice: 101 })
  await expect.poll(() => server.requests.of('grouponGoodsMaster/update').length).toBe(3)
  takeStock(badge!, 2)
  await changing
  expect(badge).toMatchObject({ residue: 3, price: 8900 })

  await start()({ name: '徽章盒', averagePrice: 101 })
  expect(row.name).toBe('徽章盒')
  expect(server.requests.of('grouponGoodsMaster/update')).toHaveLength(3)
})

test('who mends the name leaves alone an average that a helper has set since', async () => {
  const [row, change] = [box(), start()]
  row.averagePrice = 13000
  expect(await change({ name: '夏日盒', averagePrice: 100 })).toBe('')
  expect(row).toMatchObject({ name: '夏日盒', averagePrice: 13000 })
  expect(server.requests.of('grouponGoodsMaster/update')).toHaveLength(0)
})
