import { stallState } from '../../src/utils/codes'
import { dayOf, readDateTime } from '../core/time'
import type { StallRow } from './stalls'

const day = 24 * 3600_000

/** When the clock last showed the hour and minute of a server time. */
function lastTurn(time: string, now: number) {
  const today = readDateTime(`${dayOf(now)} ${time.slice(11)}`) ?? 0
  return today > now ? today - day : today
}

type Hours = Pick<StallRow, 'openTime' | 'closeTime'>

/** The last opening and the last closing time. */
const lastTurns = ({ openTime, closeTime }: Hours, now: number) =>
  [openTime, closeTime].map((time) => lastTurn(time!, now))

/** Whether a stall that opens by itself has its hours. */
export function isOpenAt(hours: Hours, now: number) {
  const [opened = 0, closed = 0] = lastTurns(hours, now)
  return opened > closed
}

/**
 * No timer opens and closes stalls: whoever reads one lets the clock do it first. What its people opened or closed by
 * hand stays so until the next opening or closing time.
 */
export function settleStall(stall: StallRow, now: number): StallRow {
  const { openType, openTime, closeTime, status } = stall
  const isOver = status === stallState.draft || status === stallState.ended
  if (openType !== 1 || !openTime || !closeTime || isOver) return stall
  const since = Math.max(...lastTurns(stall, now))
  if (since > stall.statusSince) {
    stall.status = isOpenAt(stall, now) ? stallState.open : stallState.closed
    stall.statusSince = since
  }
  return stall
}
