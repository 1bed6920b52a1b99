import type { PersonalStoreOrder } from '@/api/personalStoreOrder'
import { isNodePaid } from './states'

/** The number of an order, and when it was made, paid and completed. */
export const orderTimes = ({ orderNo, createTime, grouponOrderPayDtos, orderFinishTime }: PersonalStoreOrder) => ({
  label: '订单编号',
  number: orderNo,
  times: [
    { label: '下单时间', time: createTime },
    ...(grouponOrderPayDtos ?? [])
      .filter(isNodePaid)
      .map(({ name = '', payTime }) => ({ label: `${name}付款时间`, time: payTime })),
    { label: '成交时间', time: orderFinishTime },
  ],
})
