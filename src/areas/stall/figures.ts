import { getBoothStatisticDataBooth } from '@/api/booth'
import type { FiguresSettings } from '@/commerce/figures/figuresSettings'

/** What a stall has been paid. */
export const paidFigures: Pick<FiguresSettings, 'paid' | 'loadPaid'> = {
  paid: ['boothNum', 'boothMoney', 'orderNum'],
  loadPaid: getBoothStatisticDataBooth,
}
