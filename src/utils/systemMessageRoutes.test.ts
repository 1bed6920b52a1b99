import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { toast } from '@/platform/messages'
import { openPage } from '@/platform/page'
import { useGroupStore, useStallStore } from '@/stores/modes'
import { normalizeChatMessage } from './chatStorge'
import { hasSystemMessageLink, openSystemMessageLink } from './systemMessageRoutes'

vi.mock('@/platform/page', () => ({ openPage: vi.fn() }))
vi.mock('@/platform/messages', () => ({ toast: vi.fn() }))

beforeEach(() => {
  setActivePinia(createPinia())
  useGroupStore().setIsPersonal(0)
  useStallStore().setIsPersonal(0)
  vi.clearAllMocks()
})

const messageOf = (title: string, id?: unknown, more = {}) =>
  normalizeChatMessage({ contentType: 'system', contentText: '您的订单已发货', title, extraData: { id, ...more } })

test.each([
  ['A2', 88, ['/pages/OrderDetails/index?userRole=2&id=88'], 0, 0],
  ['B6', 88, ['/pages/OrderDetails/index?userRole=0&id=88'], 1, 0],
  ['C5', 88, ['/pages/StallOrderDetail/index?userRole=0&id=88'], 0, 1],
  ['D7', 88, ['/pages/Thrusting/Detail?id=88'], 0, 0],
  ['Y13', 88, ['/pages/StoreOrders/index', { id: '88', userRole: 0, auths: true }], 0, 0],
  ['Y2', 88, ['/pages/StoreOrders/index', { id: '88', userRole: 2, auths: false }], 0, 0],
  ['A2', '5&userRole=0', ['/pages/OrderDetails/index?userRole=2&id=5%26userRole%3D0'], 0, 0],
])('code %s with id %s opens its record in its mode', async (code, id, opened, group, stall) => {
  const message = messageOf(code, id)
  expect(hasSystemMessageLink(message)).toBe(true)
  await openSystemMessageLink(message)
  expect(openPage).toHaveBeenCalledWith(...opened)
  expect([useGroupStore().IsPersonal, useStallStore().IsPersonal]).toEqual([group, stall])
})

test('a stall’s code opens the back office for its sellers alone', async () => {
  for (const [more, mode] of [
    [{}, 1],
    [{ IsPersonal: 0 }, 0],
  ] as const) {
    await openSystemMessageLink(messageOf('C3', 88, more))
    expect(openPage).toHaveBeenLastCalledWith('/pages/StallOrderdetails/index?stallId=88')
    expect(useStallStore().IsPersonal).toBe(mode)
  }
})

test.each([['C8'], ['E3'], ['Z9'], ['constructor']])('code %s leads nowhere', async (code) => {
  expect(hasSystemMessageLink(messageOf(code, 88))).toBe(false)
  await openSystemMessageLink(messageOf(code, 88))
  expect(openPage).not.toHaveBeenCalled()
})

test('a message without its record says so', async () => {
  expect(hasSystemMessageLink(messageOf('A2'))).toBe(false)
  await openSystemMessageLink(messageOf('A2'))
  expect(toast).toHaveBeenCalledWith('消息走丢了~')
})
