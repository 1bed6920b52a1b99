import { confirmDialog } from '@/platform/messages'
import { yuanText, type Fen } from '@/utils/money'
import type { StateChoice } from './orderKind'

/** A question to a seller who says for good that money has arrived. */
export const askReceived = (amount: Fen) => `确认已收到¥${yuanText(amount)}吗？确认后不能改回`

/** To a seller who calls a paid order unpaid: its buyer is asked for the money again. */
export const askUnpaid = '买家已付过款，确定改为“待支付”吗？'

/** Before many orders get another state: a question where some of them would lose something by it. */
export async function askOfSome<Order>(
  orders: readonly Order[],
  { label, value }: StateChoice,
  lossOf: (order: Order, wanted: number) => string | undefined,
) {
  const losses = orders.flatMap((order) => lossOf(order, value) ?? [])
  if (!losses.length) return true
  const counted = [...new Set(losses)].map((loss) => `${losses.filter((one) => one === loss).length}笔${loss}`)
  return confirmDialog(`其中${counted.join('，')}，确定改为“${label}”吗？`, { danger: true })
}
