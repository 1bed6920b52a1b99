import type { PersonalStoreOrder } from '@/api/personalStoreOrder'
import type { BatchMode as Mode } from '@/commerce/orders/useOrderBatch'
import { marksOf } from '@/commerce/orders/useOrderMarks'
import { storeOrderState } from '@/utils/codes'

export const mostMarks = 5

const { unpaid, paid } = storeOrderState

/** What a store's seller does with many orders at once, and which of them it can be done to. */
export const batchModes = {
  mark: { accepts: (order) => marksOf(order).length < mostMarks, confirmText: '批量标记', cancelText: '取消标记' },
  status: { accepts: ({ status }) => status === unpaid || status === paid, confirmText: '批量修改' },
  export: { accepts: () => true, confirmText: '批量导出' },
} satisfies Record<string, Mode<PersonalStoreOrder>>

export type BatchMode = keyof typeof batchModes
