import { afterAll, beforeAll, expect, test } from 'vitest'
import { systemMessageRoutes } from '../../src/utils/systemMessageRoutes'
import { startServer, type RunningServer } from '../index'
import { notifyAbout } from './notifyAbout'

let server: RunningServer
beforeAll(async () => {
  server = await startServer({ quiet: true })
})
afterAll(() => server.close())

test.each([
  ['groupOrder', 'OrderDetails'],
  ['dispatch', 'StockpileDetails'],
  ['groupBuy', 'ViewOrder'],
  ['stallOrder', 'StallOrderDetail'],
  ['stallHandover', 'StallOrderDetail'],
  ['stallReceipt', 'StallOrderDetail'],
  ['storeOrder', 'StoreOrders'],
  ['giveaway', 'Thrusting'],
] as const)('a message about a %s opens it as a member or in the back office', (subject, page) => {
  for (const [mode, side] of (['member', 'seller'] as const).entries()) {
    const { title } = notifyAbout(server, subject, 7, { userId: 1, side }, '好消息')
    const route = systemMessageRoutes.get(title!)
    expect(route?.type).toBe(mode)
    expect(route?.url).toContain(page)
  }
})

test('what people call their shop stays words', () => {
  const { content } = notifyAbout(
    server,
    'stallOrder',
    7,
    { userId: 1, side: 'member' },
    '「<img src=//foreign.example>」',
  )
  expect(content).toBe('「&lt;img src=//foreign.example>」')
})
