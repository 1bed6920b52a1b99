import type { BoothOrder } from '@/api/boothOrder'
import { stallState } from '@/utils/codes'
import { getCodeLabel } from '@/utils/codeTable'

/** The stall above what was bought there. */
export const stallHead = ({ boothName, boothStatus }: BoothOrder) => ({
  name: boothName,
  state: getCodeLabel('StallStatus', boothStatus) || '开摊中',
  isOpen: boothStatus === stallState.open,
})
