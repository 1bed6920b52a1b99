import { getStatisticDataGroupon } from '@/api/groupon'
import type { FiguresSettings } from '@/commerce/figures/figuresSettings'

/** What members have paid for. */
export const paidFigures: Pick<FiguresSettings, 'paid' | 'loadPaid'> = {
  paid: ['grouponNum', 'grouponMoney', 'orderNum'],
  loadPaid: getStatisticDataGroupon,
}
