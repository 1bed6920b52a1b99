/*
 * Checks which notices may be shown, by their end, their content and what was acknowledged before.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { appNoticeState, dismissAppNotice, shouldShowNotice } from './appNotice'

afterEach(() => void vi.useRealTimers())

it('shows a notice until its end, however the end is written', () => {
  // The first text below names no zone and must be read as this same moment.
  const inAnHour = Date.parse('2025-12-13T13:00+08:00')
  vi.useFakeTimers({ now: inAnHour - 3600_000 })
  const ends = ['2025-12-13 13:00:00', inAnHour, inAnHour / 1000, String(inAnHour / 1000)]
  const shown = () => ends.map((endTime) => shouldShowNotice({ id: 7, content: '公告', endTime }))

  expect(shown()).toEqual([true, true, true, true])
  // One millisecond later, as a notice still shows at its exact end.
  vi.setSystemTime(inAnHour + 1)
  expect(shown()).toEqual([false, false, false, false])
  expect(shouldShowNotice({ id: 7, content: '公告', endTime: '不知道' })).toBe(true)
  // An id of 0 counts as none.
  expect(shouldShowNotice({ id: 0, content: '公告' })).toBe(false)
})

it('never shows an acknowledged notice again, whether its id comes as a number or a text', () => {
  // dismissAppNotice takes the id from this state, not from an argument.
  appNoticeState.notice = { id: 12, content: '公告' }
  dismissAppNotice()
  expect(shouldShowNotice({ id: '12', content: '公告' })).toBe(false)
  expect(shouldShowNotice({ id: 13, content: '公告' })).toBe(true)
})
