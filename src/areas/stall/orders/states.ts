import type { BoothOrder } from '@/api/boothOrder'
import { stallOrderState, stallState } from '@/utils/codes'
import { getCodeLabel } from '@/utils/codeTable'

const { unpaid, toVerify, verified, done } = stallOrderState

const tones: Record<number, 'wait' | 'ship' | 'way' | 'done'> = {
  [unpaid]: 'wait',
  [toVerify]: 'ship',
  [verified]: 'way',
  [done]: 'done',
}

/** The hue of an order's state, the same on every page; grey when nothing more will come of it. */
export const orderTone = (status: number) => tones[status]
export const stateLabel = (status: number) => getCodeLabel('StallOrderStatus', status)

/** The stall above what was bought there. */
export const stallHead = ({ boothName, boothStatus }: BoothOrder) => ({
  name: boothName,
  state: getCodeLabel('StallStatus', boothStatus) || '开摊中',
  isOpen: boothStatus === stallState.open,
})
