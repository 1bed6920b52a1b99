import { selectStatisticDataPersonalStoreOrder } from '@/api/personalStoreOrder'
import type { FiguresSettings } from '@/commerce/figures/figuresSettings'

/** What buyers have paid for. */
export const paidFigures: Pick<FiguresSettings, 'paid' | 'loadPaid'> = {
  paid: ['orderUserNum', 'totalAmount', 'orderNum'],
  loadPaid: selectStatisticDataPersonalStoreOrder,
}
