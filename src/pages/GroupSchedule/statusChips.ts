import type { SortChartUserRow } from '@/api/grouponSortChart'
import { groupOrderState } from '@/utils/codes'
import { sumOf } from '@/utils/money'
import { sameId, type Id } from '@/utils/sameId'

export interface StatusChip {
  label: string
  value: 'mine' | number
  /** Of its words, and of the corner that marks one's own sets. */
  color: string
  backgroundColor: string
  /** Behind a set of this state. */
  cellColor: string
}

const chip = (label: string, value: StatusChip['value'], color: string, ground: string, cellColor = ground) => ({
  label,
  value,
  color,
  backgroundColor: ground,
  cellColor,
})
const { unpaid, paid, restDue, restPaid, toDispatch, toShip, shipped, received, done } = groupOrderState

export const scheduleStatusChips: readonly StatusChip[] = [
  chip('我的', 'mine', '#888888', '#ffffff', '#e8efff'),
  chip('待支付', unpaid, '#f36a68', '#fde8e8'),
  chip('待补款', restDue, '#f19a2d', '#fff1d5'),
  chip('已支付', paid, '#64bd24', '#eff9d1'),
  chip('待排发', toDispatch, '#20aaa4', '#d9f5f2', '#d7f4f1'),
  chip('待发货', toShip, '#5e87e6', '#e2eaff', '#dfe9ff'),
  chip('待收货', shipped, '#8962e5', '#eee6ff', '#eee5ff'),
  chip('已签收', received, '#a86ac2', '#f3e7f8', '#f1e5f6'),
  chip('已完成', done, '#dc64a2', '#fae3f1', '#fae0f0'),
]

/** Nobody is told that a set is done whose state the schedule has no colour for. */
const unknown = chip('', -1, '#999999', '#ffffff')

/** A rest that has been paid is as paid as the first payment. */
const shownState = (status: number) => (status === restPaid ? paid : status)

export const chipOf = (status: number): StatusChip =>
  scheduleStatusChips.find(({ value }) => value === shownState(status)) ?? unknown

export type StatusFilter = StatusChip['value'] | undefined

/** Whether the filter leaves a set of this state, and of this holder. */
export const passes = (filter: StatusFilter, status: number | null | undefined, isSelf: boolean) =>
  filter === undefined || (filter === 'mine' ? isSelf : status == null || filter === shownState(status))

/** How many sets of a goods the filter leaves a member: they may have paid for some of them only. */
export const shownQuantity = (
  { bodyDataDto, orderStatus }: Pick<SortChartUserRow, 'bodyDataDto' | 'orderStatus'>,
  goodsId: Id,
  filter: StatusFilter,
  isSelf: boolean,
) =>
  sumOf(
    (bodyDataDto ?? []).filter(
      (entry) => sameId(entry.id, goodsId) && passes(filter, entry.orderStatus ?? orderStatus, isSelf),
    ),
    ({ quantity }) => Number(quantity) || 0,
  )
