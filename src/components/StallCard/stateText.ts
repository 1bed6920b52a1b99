import type { Booth } from '@/api/booth'
import { stallState } from '@/utils/codes'
import { getCodeLabel } from '@/utils/codeTable'

/** How a stall stands: "待开始 10:00" for one that will open by itself. */
export function stateText({ status, openType, openTime }: Pick<Booth, 'status' | 'openType' | 'openTime'>) {
  const label = getCodeLabel('StallStatus', status)
  const opensByItself = status === stallState.waiting && openType === 1 && openTime
  return opensByItself ? `${label} ${openTime.slice(11, 16)}` : label
}
