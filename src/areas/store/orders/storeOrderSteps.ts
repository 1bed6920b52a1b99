import {
  cancelPersonalStoreOrder,
  confirmReceivePersonalStoreOrder,
  deletePersonalStoreOrder,
  remindConfirmPersonalStoreOrder,
  remindDeliveryPersonalStoreOrder,
  remindPayPersonalStoreOrder,
  type PersonalStoreOrder,
} from '@/api/personalStoreOrder'
import type { OrderStep } from '@/commerce/orders/orderStep'
import { storeOrderState } from '@/utils/codes'

const reminded = '提醒成功'

/** What can be done to an order of a store with one call, by the words on its button. */
const sharedSteps = {
  取消订单: (order: PersonalStoreOrder): OrderStep => ({
    ...{ title: '取消订单', question: '取消后无法恢复，是否确认取消' },
    ...{ call: () => cancelPersonalStoreOrder(order), done: '取消成功' },
  }),
  提醒支付: (order: PersonalStoreOrder): OrderStep => ({
    ...{ call: () => remindPayPersonalStoreOrder(order), done: reminded },
  }),
  提醒发货: (order: PersonalStoreOrder): OrderStep => ({
    ...{ call: () => remindDeliveryPersonalStoreOrder(order), done: reminded },
  }),
  确认收货: (order: PersonalStoreOrder): OrderStep => ({
    ...{ title: '确认收货', question: '请确认已收到货物' },
    ...{ call: () => confirmReceivePersonalStoreOrder(order), done: '确认收货成功' },
  }),
  提醒收货: (order: PersonalStoreOrder): OrderStep => ({
    ...{ call: () => remindConfirmPersonalStoreOrder(order), done: reminded },
  }),
}

/** Each side deletes an order from its own lists only. */
const deletion =
  (side: 0 | 1) =>
  ({ id }: PersonalStoreOrder): OrderStep => ({
    ...{ title: '删除订单', question: '确定要删除此订单吗？' },
    ...{ call: () => deletePersonalStoreOrder(id, side), done: '删除成功' },
  })

export const sellerSteps = { ...sharedSteps, 删除订单: deletion(0) }
export const buyerSteps = { ...sharedSteps, 删除订单: deletion(1) }
export type StoreStepName = keyof typeof buyerSteps

/** Where an order stands after a step, for the lists. */
export const afterStep = {
  取消订单: storeOrderState.cancelled,
  确认收货: storeOrderState.done,
  删除订单: 'gone',
} as const
