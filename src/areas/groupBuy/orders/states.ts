import { groupOrderState } from '@/utils/codes'

type Tone = 'wait' | 'due' | 'paid' | 'stock' | 'ship' | 'way' | 'signed' | 'done' | undefined

const tones: Record<number, Tone> = {
  [groupOrderState.unpaid]: 'wait',
  [groupOrderState.paid]: 'paid',
  [groupOrderState.restDue]: 'due',
  [groupOrderState.restPaid]: 'paid',
  [groupOrderState.toDispatch]: 'stock',
  [groupOrderState.toShip]: 'ship',
  [groupOrderState.shipped]: 'way',
  [groupOrderState.received]: 'signed',
  [groupOrderState.done]: 'done',
}

/** The hue of an order's state, the same on every page; grey when nothing more will come of it. */
export const orderTone = (status: number | undefined) => tones[status ?? -1]
