import { dispatchState, groupOrderState } from '../../src/utils/codes'
import type { Fen } from '../../src/utils/money'
import type { Receiver } from '../commerce/receiver'
import { table, type Db } from '../core'

/** A parcel with goods of one leader for one member. */
export interface DispatchRow extends Receiver {
  id: number
  deliveryNo: string
  userId: number
  /** The leader who sends it. */
  ownerId: number
  /** A value of `dispatchState`. */
  status: number
  /** A value of `dispatchPayment`. */
  payStatus: number
  paymentType: number
  freight: Fen
  storageFee: Fen
  /** It was counted up to then. */
  storedUntil: number
  couponId?: number
  discount: Fen
  vouchers: string[]
  /** Goods that went with another parcel after this one was called off. */
  formerLineIds?: number[]
  logisticsNo?: string
  logisticsCompany?: string
  /** Newest first. */
  tracking: { time: number; context: string }[]
  time: number
  paidAt?: number
  shippedAt?: number
}

/** Some calls take the id of an order or of its parcel: an id from here on is a parcel's. */
export const firstDispatchId = 500_001

export const dispatches = table<DispatchRow>('dispatches', undefined, { firstId: firstDispatchId })

export const costOfDispatch = ({
  freight,
  storageFee,
  discount,
}: Pick<DispatchRow, 'freight' | 'storageFee' | 'discount'>) => Math.max(0, freight + storageFee - discount) as Fen

/** The parcel that a goods goes with, unless that was called off. */
export function dispatchOf(db: Db, { dispatchId }: { dispatchId?: number }) {
  const dispatch = dispatchId === undefined ? undefined : db(dispatches).find(dispatchId)
  return dispatch?.status === dispatchState.cancelled ? undefined : dispatch
}

/** Goods whose parcel nobody has paid for stay where they are. */
export function isInStock(db: Db, line: { dispatchId?: number }) {
  const dispatch = dispatchOf(db, line)
  return !dispatch || dispatch.status === dispatchState.unpaid
}

const stages: Record<number, number> = {
  [dispatchState.unpaid]: groupOrderState.toDispatch,
  [dispatchState.toShip]: groupOrderState.toShip,
  [dispatchState.shipped]: groupOrderState.shipped,
  [dispatchState.received]: groupOrderState.shipped,
  [dispatchState.done]: groupOrderState.done,
}

/** An order whose goods go with several parcels is as far as the last of them. */
export const goodsState = (parcels: (DispatchRow | undefined)[]) =>
  Math.min(...parcels.map((parcel) => (parcel ? stages[parcel.status]! : groupOrderState.toDispatch)))
