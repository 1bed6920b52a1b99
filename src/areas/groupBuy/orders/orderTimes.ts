import type { PlacedOrder } from '@/api/grouponOrder'
import { getCodeLabel } from '@/utils/codeTable'
import { isPaid } from './amounts'

/** The number of an order, and when it was made, paid and completed. */
export const orderTimes = (
  { orderNo, createTime, grouponOrderPayDtos, orderFinishTime }: PlacedOrder,
  afterName = '付款时间',
) => ({
  label: '订单编号',
  number: orderNo,
  times: [
    { label: '下单时间', time: createTime },
    ...(grouponOrderPayDtos ?? []).filter(isPaid).map(({ name, type, payTime }) => ({
      label: `${name || getCodeLabel('TransactionType', type)}${afterName}`,
      time: payTime,
    })),
    { label: '成交时间', time: orderFinishTime },
  ],
})
