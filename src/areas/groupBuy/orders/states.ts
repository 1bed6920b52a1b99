import type { PlacedOrder } from '@/api/grouponOrder'
import { groupBuyState, groupOrderState, paymentState } from '@/utils/codes'
import { getCodeLabel } from '@/utils/codeTable'
import { sumOf } from '@/utils/money'
import { dueIn, paymentsOf } from './amounts'

const { unpaid, paid, restDue, restPaid } = groupOrderState

/** Until the goods are on their way, money may come and be missed. */
export const isOpenForMoney = ({ status }: { status: number }) =>
  status === unpaid || status === paid || status === restDue || status === restPaid

export const statesByHand = [unpaid, restDue, paid].map((value) => ({
  value,
  label: getCodeLabel('OrderStatus', value),
}))

const waitingIn = (order: PlacedOrder) => paymentsOf(order).filter(({ status }) => status === paymentState.later)

/** What waits behind a deposit, and is asked for as soon as the order is called "待补款": not where it is already. */
export const restToCome = (order: PlacedOrder) => (order.status === restDue ? 0 : sumOf(waitingIn(order), dueIn))

/** Paid, it goes on to be sent at once: nothing else will be charged, or waits behind a deposit. */
export const isLastPayment = (order: PlacedOrder) =>
  order.additional === 1 && (order.status === unpaid || order.status === restDue) && !waitingIn(order).length

/** What is lost, or begins, when an order is given another state by hand. */
export function lossOf(order: PlacedOrder, wanted: number) {
  const { status } = order
  if (wanted === paid) return isLastPayment(order) ? '确认后不能改回' : undefined
  if (wanted === restDue && restToCome(order)) return '尾款还没有开始收取'
  const hasPaid = status === paid || status === restPaid || (status === restDue && wanted === unpaid)
  return hasPaid ? '已付过款' : undefined
}

/** Nothing will come of it any more. */
export const isClosed = ({ status }: { status?: number }) =>
  status === groupOrderState.timedOut || status === groupOrderState.cancelled

/** The group-buy above what was bought there; `unstated` where nobody says how it stands. */
export const groupHead = (order: { grouponName: string; grouponStatus?: number }, unstated = '') => ({
  name: order.grouponName,
  state: getCodeLabel('GroupStatus', order.grouponStatus) || unstated,
  isOpen: order.grouponStatus === groupBuyState.open,
})
