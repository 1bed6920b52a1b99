/*
 * Ties each batch mode to a test of which orders it accepts and to the texts of its buttons.
 * "satisfies" checks the entries but keeps their keys, so BatchMode follows from the table.
 */
import type { PlacedOrder } from '@/api/grouponOrder'
import { isOpenForMoney } from '@/areas/groupBuy/orders/states'
import { marksOf } from '@/commerce/orders/useOrderMarks'
import type { BatchMode as Mode } from '@/commerce/orders/useOrderBatch'
import { groupOrderState } from '@/utils/codes'

/**
 * An order with 4 marks is still accepted for marking, one with 5 no longer.
 */
export const mostMarks = 5

const { unpaid, toDispatch } = groupOrderState
const mayBeCharged = (order: PlacedOrder) => isOpenForMoney(order) && order.additional !== 1
/**
 * An order waiting for dispatch passes whatever isOpenForMoney says.
 */
const mayBeHandedOver = (order: PlacedOrder) =>
  order.status === toDispatch || (isOpenForMoney(order) && order.status !== unpaid)

/** What a leader does with many orders at once, and which of them it can be done to. */
export const batchModes = {
  mark: { accepts: (order) => marksOf(order).length < mostMarks, confirmText: '批量标记', cancelText: '取消标记' },
  charge: { accepts: mayBeCharged, covers: ({ status }) => status !== unpaid, confirmText: '管理尾款' },
  status: { accepts: isOpenForMoney, confirmText: '批量修改' },
  transfer: { accepts: mayBeHandedOver, confirmText: '转单' },
} satisfies Record<string, Mode<PlacedOrder>>

export type BatchMode = keyof typeof batchModes
