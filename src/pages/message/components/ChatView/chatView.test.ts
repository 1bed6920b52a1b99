import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { normalizeChatMessage } from '@/utils/chatStorge'
import { cardOf, messageCopyText } from './cards'
import { formatChatTime, timeAbove } from './chatTime'
import { placeMessageMenu } from './placeMessageMenu'

beforeEach(() => void vi.useFakeTimers({ now: new Date(2026, 11, 23, 9, 41) }))
afterEach(() => void vi.useRealTimers())

it('writes the time above the first message and after more than five minutes, with the year of another year', () => {
  const at = (minute: number, more = 0) => normalizeChatMessage({ timestamp: Date.UTC(2026, 5, 1, 8, minute) + more })
  expect(timeAbove(at(0), undefined)).not.toBe('')
  expect(timeAbove(at(5), at(0))).toBe('')
  expect(timeAbove(at(5, 1), at(0))).not.toBe('')
  expect(formatChatTime(new Date(2026, 0, 2, 3, 4).getTime())).toBe('01-02 03:04')
  expect(formatChatTime(new Date(2025, 11, 31, 23, 59).getTime())).toBe('2025-12-31 23:59')
})

// On a page of 375 × 667 px: the menu is 93 × 59 px, its distance to the finger 9 px, to the sides 12 px.
it.each([
  ['above the finger', { x: 200, y: 400 }, 667, { left: 153.5, top: 332, isBelow: false }],
  ['below it near the top', { x: 200, y: 100 }, 667, { top: 109, isBelow: true }],
  ['in a clamped place where neither has room', { x: 200, y: 100 }, 200, { top: 70.5, isBelow: false }],
  ['within the left margin', { x: 5, y: 400 }, 667, { left: 12, arrowLeft: 12 }],
  ['within the right margin', { x: 373, y: 400 }, 667, { left: 270, arrowLeft: 65 }],
])('puts the menu %s', (_, finger, height, position) =>
  expect(placeMessageMenu(finger, { width: 375, height })).toMatchObject(position),
)

it('reads cards whatever their sender left out, and takes no foreign type for one', () => {
  const card = (contentType: string, contentText: unknown) => normalizeChatMessage({ contentType, contentText })
  const transfer = card('transfer', { userName: '小鹿', orderDetail: { orderNo: 'A1' } })
  expect(cardOf(transfer)?.text).toBe('转发了小鹿的订单：A1')
  expect(messageCopyText(transfer)).toBe('【转单通知】\n转发了小鹿的订单：A1\n点击查看')
  expect(cardOf(card('transfer', { userName: null, orderDetail: null }))?.text).toBe('转发了这里是昵称的订单：')
  expect(cardOf(card('shopTransfer', '{"orderNo":"B2"}'))?.text).toBe('转发了这里是昵称的订单：B2')
  expect(cardOf(card('shopTransfer', 'broken'))?.text).toBe('转发了这里是昵称的订单：')
  expect(messageCopyText(card('groupShare', { groupId: 1 }))).toBe('')
  expect(cardOf(card('constructor', 'hello'))).toBeUndefined()
})
