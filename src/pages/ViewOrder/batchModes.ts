import type { PlacedOrder } from '@/api/grouponOrder'
import { isOpenForMoney } from '@/areas/groupBuy/orders/states'
import { marksOf } from '@/commerce/orders/useOrderMarks'
import type { TickMode } from '@/commerce/orders/useTickMode'
import { groupOrderState } from '@/utils/codes'

export const mostMarks = 5

const { unpaid, toDispatch } = groupOrderState
const mayBeCharged = (order: PlacedOrder) => isOpenForMoney(order) && Number(order.additional) !== 1

/** What a leader does with many orders at once, and which of them it can be done to. */
export const batchModes = {
  mark: { accepts: (order) => marksOf(order).length < mostMarks },
  charge: { accepts: mayBeCharged, covers: ({ status }) => status !== unpaid },
  status: { accepts: isOpenForMoney },
  transfer: { accepts: (order) => order.status === toDispatch || (isOpenForMoney(order) && order.status !== unpaid) },
} satisfies Record<string, TickMode<PlacedOrder>>

export type BatchMode = keyof typeof batchModes
