import {
  cancelBoothOrder,
  finishBoothOrder,
  getOneBoothOrder,
  passQueueBoothOrder,
  reminderConfirmBoothOrder,
  reminderPayBoothOrder,
  type BoothOrder,
} from '@/api/boothOrder'
import type { OrderStep } from '@/commerce/orders/orderStep'
import { toast } from '@/platform/messages'
import { stateLabel } from './states'

/** What shows may be minutes old, and nobody means to cancel what has been paid since. */
async function cancelAsShown({ id, status }: BoothOrder) {
  const { data: now } = await getOneBoothOrder(id)
  if (now.status === status) return cancelBoothOrder(id)
  toast(`订单已变为${stateLabel(now.status)}`)
  throw new Error('Not what it was')
}

/** What can be done to an order with one call, by the words on its button. */
export const orderSteps = {
  取消订单: (order: BoothOrder): OrderStep => ({
    ...{ title: '取消订单', question: '取消后无法恢复，是否确认取消' },
    ...{ call: () => cancelAsShown(order), done: '取消成功' },
  }),
  确认收货: ({ id }: BoothOrder): OrderStep => ({
    ...{ question: '请确保已收到货物后再进行确认收货', call: () => finishBoothOrder(id), done: '已确认收货' },
  }),
  提醒支付: ({ id }: BoothOrder): OrderStep => ({ call: () => reminderPayBoothOrder(id), done: '提醒成功' }),
  提醒收货: ({ id }: BoothOrder): OrderStep => ({ call: () => reminderConfirmBoothOrder(id), done: '提醒成功' }),
  // The question covers the order: it says whose number will be worth nothing.
  过号: ({ id, serialNo }: BoothOrder): OrderStep => ({
    ...{
      title: '过号',
      question: `${serialNo}号，确定要过号吗？`,
      call: () => passQueueBoothOrder(id),
      done: '已过号',
    },
  }),
}

export type OrderStepName = keyof typeof orderSteps
