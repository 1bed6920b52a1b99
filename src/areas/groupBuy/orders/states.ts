import { groupBuyState, groupOrderState } from '@/utils/codes'
import { getCodeLabel } from '@/utils/codeTable'

const { unpaid, paid, restDue, restPaid } = groupOrderState

/** Until the goods are on their way, money may come and be missed. */
export const isOpenForMoney = ({ status }: { status: number }) =>
  status === unpaid || status === paid || status === restDue || status === restPaid

export const statesByHand = [unpaid, restDue, paid].map((value) => ({
  value,
  label: getCodeLabel('OrderStatus', value),
}))

/** Nothing will come of it any more. */
export const isClosed = ({ status }: { status?: number }) =>
  status === groupOrderState.timedOut || status === groupOrderState.cancelled

/** The group-buy above what was bought there; `unstated` where nobody says how it stands. */
export const groupHead = (order: { grouponName: string; grouponStatus?: number }, unstated = '') => ({
  name: order.grouponName,
  state: getCodeLabel('GroupStatus', order.grouponStatus) || unstated,
  isOpen: order.grouponStatus === groupBuyState.open,
})
