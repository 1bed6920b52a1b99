/** Every size of the table is fixed, in design units: where a cell stands is arithmetic, whatever is drawn. */
export const scheduleRowHeight = 114
export const columnWidth = 146
export const leastColumns = 4
export const headWidth = { goods: 108, user: 152 }
export const namesHeight = 172
export const figuresHeight = 152
const dividerHeight = 50
/** Room beneath the last row while sets are moved: it can be pulled up from the edge, where the table runs on. */
export const footHeight = 190

/** Where a row begins below the head; from the split row on there is a line above. */
export const topOfRow = (row: number, splitRow: number | undefined) =>
  row * scheduleRowHeight + (splitRow !== undefined && row >= splitRow - 1 ? dividerHeight : 0)

export const bodyHeight = (rows: number, splitRow: number | undefined) => topOfRow(rows, splitRow)

export interface Span {
  first: number
  last: number
}

/** What of a row of equal things shows in a window, and some on both sides. */
export function spanOf(offset: number, size: number, each: number, count: number, spare: number): Span {
  const first = Math.max(0, Math.floor(offset / each) - spare)
  const last = Math.min(count, Math.ceil((offset + size) / each) + spare)
  return { first, last: Math.max(first, last) }
}

export const placesIn = ({ first, last }: Span) => Array.from({ length: last - first }, (_, at) => first + at)
