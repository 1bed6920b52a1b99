import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { readMoment, serverTimeHint, serverTimeText } from './serverTime'

const moment = Date.UTC(2026, 4, 1, 2, 20, 30)

describe.each(['Asia/Shanghai', 'Asia/Tokyo', 'Europe/London'])('on a phone in %s', (zone) => {
  beforeEach(() => void vi.stubEnv('TZ', zone))
  afterEach(() => void vi.unstubAllEnvs())

  test.each([
    ['2026-05-01 10:20:30', moment],
    ['2026/5/1 10:20:30', moment],
    ['2026-05-01 10:20:30.0', moment],
    ['2026-05-01T10:20:30', moment],
    ['2026-05-01T02:20:30Z', moment],
    ['2026-05-01', Date.UTC(2026, 3, 30, 16)],
    [moment, moment],
    [moment / 1000, moment],
    [String(moment / 1000), moment],
    [new Date(moment), moment],
    ['圣诞夜', undefined],
    ['0', undefined],
    ['', undefined],
    [null, undefined],
  ])('%j names the same moment', (value, expected) => expect(readMoment(value)?.getTime()).toBe(expected))

  test('a moment is written as the server writes it', () => {
    expect(serverTimeText(moment)).toBe('2026-05-01 10:20:30')
    expect(serverTimeText(Date.UTC(2026, 11, 31, 16))).toBe('2027-01-01 00:00:00')
    expect(serverTimeHint()).toBe(zone === 'Asia/Shanghai' ? '' : '（北京时间）')
  })
})
