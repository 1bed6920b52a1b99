import type { ChatPlace } from '../chat/rules'
import type { Payment, PaymentTarget } from './payments'

/** Money has come for something. `false`: it isn't wanted any more and goes back. */
type Arrival = (place: ChatPlace, id: number, payment: Payment) => false | void

/** What one area does with the money that comes for its records. */
export type Arrivals<Kind extends PaymentTarget['kind']> = Record<Kind, Arrival>
