import type { GrouponSortChart, ScheduleCell, SortChartColumn, SortedColumn } from '@/api/grouponSortChart'
import { isCurrentUser } from '@/utils/validate'

/** A goods of a box with the sets that are held, row by row; free rows are null. */
export interface ScheduleColumn extends Omit<SortChartColumn, 'chartDtos'> {
  cells: (GrouponSortChart | null)[]
}

/** All columns are as long as the longest. */
export function gridOf(columns: readonly SortChartColumn[]): ScheduleColumn[] {
  const length = Math.max(0, ...columns.map(({ chartDtos }) => chartDtos?.length ?? 0))
  return columns.map(({ chartDtos, ...goods }) => ({
    ...goods,
    cells: Array.from({ length }, (_, row) => chartDtos?.[row] ?? null),
  }))
}

export const rowsIn = (columns: readonly ScheduleColumn[]) => columns[0]?.cells.length ?? 0

export const scheduledIn = ({ total, residue }: { total: number; residue: number }) =>
  Math.max(0, Number(total) - Number(residue))

/** A cell goes to another row, and those between move by one. */
export function moved(cells: ScheduleColumn['cells'], from: number, to: number) {
  const rest = cells.filter((_, row) => row !== from)
  rest.splice(to, 0, cells[from] ?? null)
  return rest
}

/** Names and faces of thousands of sets would only make the way longer. */
const placed = ({ userName: _name, userProfile: _face, ...set }: GrouponSortChart, index: number) => ({ ...set, index })

/** As the server takes it: each set with the row in which it stands now. */
export const columnsToSend = (columns: readonly ScheduleColumn[]): SortedColumn[] =>
  columns.map(({ cells, ...goods }) => ({
    ...goods,
    chartDtos: cells.flatMap((slot, row) => (slot ? [placed(slot, row + 1)] : [])),
  }))

export const holderName = ({ userName, userId }: Pick<GrouponSortChart, 'userName' | 'userId'>) =>
  userName || `用户${userId ?? ''}`

const unknownFace = '/static/images/defaultAvatar.png'

export const cellOf = (slot: GrouponSortChart, rank: number): ScheduleCell => ({
  ...slot,
  key: slot.id,
  productId: slot.goodsId,
  rank,
  status: slot.orderStatus,
  userName: holderName(slot),
  userProfile: slot.userProfile || unknownFace,
  isSelf: isCurrentUser(slot.userId),
  isEmpty: false,
})

/** Their picture as a ground, with another beneath it for one that is missing or doesn't come. */
export const faceGround = ({ userProfile }: Pick<GrouponSortChart, 'userProfile'>) => ({
  backgroundImage: [userProfile, unknownFace]
    .filter(Boolean)
    .map((address) => `url(${JSON.stringify(address)})`)
    .join(),
})

/** "12.5", "8"; what is no number is 0. */
export const formatSchedulePrice = (price: unknown) =>
  Number.isFinite(Number(price)) ? String(Number(Number(price).toFixed(2))) : '0'
