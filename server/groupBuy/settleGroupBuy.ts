import { groupBuyState } from '../../src/utils/codes'
import type { GroupBuyRow } from './groupBuys'

/** No timer opens and closes group-buys: whoever reads one lets the clock do it first. */
export function settleGroupBuy<Row extends Pick<GroupBuyRow, 'published' | 'status' | 'startTime' | 'endTime'>>(
  row: Row,
  now: number,
): Row {
  if (!row.published) return row
  if (row.status === groupBuyState.waiting && (row.startTime ?? 0) <= now) row.status = groupBuyState.open
  if (row.status === groupBuyState.open && (row.endTime ?? Infinity) <= now) row.status = groupBuyState.closed
  return row
}
