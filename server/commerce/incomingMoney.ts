import type { Fen } from '../../src/utils/money'
import { notifyAbout } from '../chat/notifyAbout'
import type { ChatPlace } from '../chat/rules'
import type { Payment, PaymentTarget } from './payments'
import { returnWords } from './refundWords'

/** Money has come for something. `false`: it isn't wanted any more and goes back. */
type Arrival = (place: ChatPlace, id: number, payment: Payment) => false | void

/** What one area does with the money that comes for its records. */
export type Arrivals<Kind extends PaymentTarget['kind']> = Record<Kind, Arrival>

/** Whoever has paid believes that it was for something. Without an `id` what they paid for isn't theirs to see. */
export function returnMoney(
  place: ChatPlace,
  { userId, amount }: { userId: number; amount: Fen },
  subject: 'groupOrder' | 'dispatch' | 'stallOrder' | 'storeOrder',
  id?: number,
) {
  notifyAbout(place, subject, id, { userId, side: 'member' }, `您的付款已失效${returnWords(amount)}`)
  return false as const
}
