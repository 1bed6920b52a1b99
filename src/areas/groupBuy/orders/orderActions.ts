import { additionallyChargeGroupon } from '@/api/groupon'
import {
  confirmReceivedGrouponDeliveryOrder,
  remindGrouponOwnerGrouponDeliveryOrder,
  remindUserConfirmGrouponDeliveryOrder,
} from '@/api/grouponDeliveryOrder'
import {
  cancelGrouponOrder,
  deleteGrouponOrder,
  remindGrouponOwnerGrouponOrder,
  remindUserDeliveryGrouponOrder,
  remindUserPayGrouponOrder,
  type PlacedOrder,
} from '@/api/grouponOrder'
import type { OrderStep } from '@/commerce/orders/orderStep'
import { groupOrderState } from '@/utils/codes'

const noMoreCharges = 3
const reminded = '提醒成功'

/** What can be done to an order with one call, by the words on its button. Both sides' pages show some of them. */
export const orderSteps = {
  取消订单: ({ id }: PlacedOrder): OrderStep => ({
    ...{ title: '取消订单', question: '取消后无法恢复，是否确认取消' },
    ...{ call: () => cancelGrouponOrder(id), done: '取消成功' },
  }),
  删除订单: ({ id }: PlacedOrder): OrderStep => ({
    ...{ title: '删除订单', question: '确定要删除此订单吗？' },
    ...{ call: () => deleteGrouponOrder(id), done: '删除成功' },
  }),
  提醒团长不再加收尾款: ({ id }: PlacedOrder): OrderStep => ({
    ...{ call: () => remindGrouponOwnerGrouponOrder(id), done: reminded },
  }),
  提醒支付: ({ id, status }: PlacedOrder): OrderStep => ({
    ...{ call: () => remindUserPayGrouponOrder(id, status === groupOrderState.unpaid ? 0 : 1), done: reminded },
  }),
  确认不再加收尾款: ({ id, grouponId }: PlacedOrder): OrderStep => ({
    ...{ title: '不再加收尾款', question: '确定不再对此订单的加收尾款吗？', done: '操作成功' },
    call: () => additionallyChargeGroupon({ addType: noMoreCharges, orderIds: [id], grouponId }),
  }),
  提醒排发: ({ id }: PlacedOrder): OrderStep => ({ call: () => remindUserDeliveryGrouponOrder(id), done: reminded }),
  提醒发货: ({ id }: PlacedOrder): OrderStep => ({
    ...{ call: () => remindGrouponOwnerGrouponDeliveryOrder(id), done: reminded },
  }),
  确认收货: ({ id }: PlacedOrder): OrderStep => ({
    ...{ title: '确认收货', question: '请确认已收到货物' },
    ...{ call: () => confirmReceivedGrouponDeliveryOrder(id), done: '确认收货成功' },
  }),
  提醒收货: ({ id }: PlacedOrder): OrderStep => ({
    ...{ call: () => remindUserConfirmGrouponDeliveryOrder(id), done: reminded },
  }),
}

export type OrderStepName = keyof typeof orderSteps
