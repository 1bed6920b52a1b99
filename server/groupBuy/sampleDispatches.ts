/*
 * Turns the sample parcels into dispatch rows, deriving payment, shipping and tracking from a
 * parcel's state, its number and whether it is paid by the leader's own codes. Rows follow the key
 * order of `sampleParcels`, and the sample order lines count dispatch ids by that same order.
 * People and their addresses have to be in the database first.
 */
import { addressCopy } from '../../src/utils/addressCopy'
import { collection, dispatchPayment, dispatchState } from '../../src/utils/codes'
import { toFen } from '../../src/utils/money'
import { addressesOf } from '../account/addresses'
import { tradeNumber } from '../commerce/payments'
import type { Seed } from '../core'
import { personNamed } from '../world/people'
import { pictureAddress } from '../world/pictures'
import { firstDispatchId, type DispatchRow } from './dispatches'
import { sampleParcels } from './sampleParcels'

const hour = 3600_000

const stops = ['快件已揽收', '已离开上海转运中心', '已到达目的地网点，正在派送，请保持电话畅通']

export const sampleDispatches = ({ db, now }: Seed): Omit<DispatchRow, 'id'>[] =>
  Object.values(sampleParcels).map(({ buyer, leader, state, hours, payment, byCodes, ...parcel }, index) => {
    const [user, status, time] = [personNamed(db, buyer), dispatchState[state], now - hours * hour]
    // Someone without an address borrows one from a fixed member, who must therefore have at least
    // one.
    const address = addressesOf(db, user)[0] ?? addressesOf(db, personNamed(db, '林小满'))[0]!
    const isSent = Boolean(parcel.number)
    // Shipping is set ten hours after the parcel was asked for; one from 60 hours ago left 50
    // hours ago, with stops 50, 42 and 34 hours ago, newest first.
    const shippedAt = isSent ? time + 10 * hour : undefined
    // Nobody sees what arrives on a leader's own codes: what they have sent was paid.
    const isRunning = status !== dispatchState.unpaid && status !== dispatchState.cancelled
    // A cancelled parcel whose refund has to be repeated counts as paid, because money did come
    // in.
    const isPaid = byCodes ? isSent : isRunning || payment === 'refundAgain'
    // An explicit `payment` takes precedence over this value further down.
    const paid = isPaid ? 'paid' : state === 'cancelled' ? 'timedOut' : 'due'
    return {
      deliveryNo: `PF${tradeNumber(time, firstDispatchId + index)}`,
      userId: user.id,
      ownerId: personNamed(db, leader).id,
      status,
      time,
      storedUntil: time,
      payStatus: dispatchPayment[payment ?? paid],
      paymentType: byCodes ? collection.ownCodes : collection.platform,
      ...addressCopy(address),
      receivePerson: user.name,
      provinceCode: address.provinceCode,
      freight: toFen(parcel.freight),
      storageFee: toFen(parcel.storageFee),
      discount: toFen(parcel.discount),
      vouchers: Array.from({ length: parcel.vouchers ?? 0 }, () => pictureAddress('voucher-01.webp')),
      logisticsNo: parcel.number,
      logisticsCompany: parcel.number?.slice(0, 2),
      tracking: isSent ? stops.map((context, step) => ({ time: shippedAt! + step * 8 * hour, context })).reverse() : [],
      paidAt: isPaid ? (byCodes ? shippedAt : time + 60_000) : undefined,
      shippedAt,
    }
  })
