import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { systemMessageRecords } from '../chat/chats'
import { startServer, type RunningServer } from '../index'
import { call } from '../testing'
import { people, personNamed } from '../world/people'
import { busyStall } from './sampleLine'
import { stallTickets } from './tickets'

const seller = '小熊掌柜'

let server: RunningServer
beforeEach(async () => {
  vi.setSystemTime('2026-05-04T10:00:00+08:00')
  server = await startServer({ quiet: true })
})
afterEach(async () => {
  await server.close()
  vi.useRealTimers()
})

const as = <Data = Record<string, unknown>>(name: string, path: string, body?: unknown) =>
  call<Data>(server, path, body, personNamed(server.db, name).id)
const ticket = (serialNo: number) => server.db(stallTickets).filter((row) => row.serialNo === serialNo)[0]!

/** Who is told what while something is done. */
async function newsOf(act: () => Promise<unknown>) {
  const records = server.db(systemMessageRecords)
  const before = records.all().length
  expect(await act()).toMatchObject({ success: true })
  return records
    .all()
    .slice(before)
    .map(({ userId, content }) => `${server.db(people).find(userId)!.name}: ${content}`)
}

test('whose number the seller takes hears of it, once; who gives it back knows', async () => {
  const cancel = (name: string, serialNo: number) => newsOf(() => as(name, `boothQueue/cancel/${ticket(serialNo).id}`))
  const told = [`山茶花开了: 「${busyStall}」35号已被摊主取消，请重新扫码排号`]
  expect([await cancel(seller, 35), await cancel(seller, 35)]).toEqual([told, []])
  expect([await cancel('南瓜不是瓜', 36), await cancel(seller, 36)]).toEqual([[], []])
})
