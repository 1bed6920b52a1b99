import { expect, test } from 'vitest'
import { stallState } from '../../src/utils/codes'
import { readDateTime } from '../core/time'
import { settleStall } from './settleStall'
import type { StallRow } from './stalls'

const { waiting, open, closed, ended } = stallState
const at = (time: string) => readDateTime(`2026-05-${time}:00`)!

test.each([
  ['published in the evening, it waits', waiting, '02 21:00', '03 09:59', waiting],
  ['and opens the next morning', waiting, '02 21:00', '03 10:00', open],
  ['it closes in the evening', open, '02 10:00', '02 18:00', closed],
  ['and is closed before the next opening', open, '02 10:00', '03 00:10', closed],
  ['closed by hand, it stays closed that day', closed, '02 12:00', '02 17:59', closed],
  ['and opens the next day', closed, '02 12:00', '03 10:30', open],
  ['opened by hand at night, it stays open', open, '02 20:00', '03 02:00', open],
  ['once over, it never opens', ended, '02 12:00', '09 12:00', ended],
])('a stall with set hours: %s', (_, status, since, now, expected) => {
  const stall = { status, statusSince: at(since), openType: 1, openTime: '2026-04-30 10:00:00', closeTime: '2026-04-30 18:00:00' } // prettier-ignore
  expect(settleStall(stall as StallRow, at(now)).status).toBe(expected)
})
