import { collection, queueState } from '../../src/utils/codes'
import { notifyAbout } from '../chat/notifyAbout'
import type { ChatPlace } from '../chat/rules'
import type { SignedInCall } from '../commerce/catalogue'
import { endedWords, refundWords } from '../commerce/refundWords'
import { dateTime } from '../core/time'
import { dueFor, type StallOrderRow } from './orders'
import { newTurns } from './queue'
import { findStall, sellersOf } from './staff'
import { ticketsOf, type StallTicketRow } from './tickets'

const seller = '摊主'

type Subject = 'stallOrder' | 'stallHandover' | 'stallReceipt'

const aboutOrder = (place: ChatPlace, { stallId, serialNo }: StallOrderRow, content: string) =>
  `「${findStall(place.db, stallId).title}」${serialNo}号订单${content}`

export const tellBuyer = (place: ChatPlace, order: StallOrderRow, content: string, subject: Subject = 'stallOrder') =>
  notifyAbout(place, subject, order.id, { userId: order.userId, side: 'member' }, aboutOrder(place, order, content))

export const refundOf = (order: StallOrderRow, reader?: 'buyer' | 'seller') =>
  refundWords(order.paidAt === undefined ? 0 : dueFor(order), order, seller, reader)

export const tellEnded = (place: ChatPlace, order: StallOrderRow) =>
  tellBuyer(place, order, endedWords('摊位', order, seller))

/** Of a number without an order. Whoever can still do something with it is led to the stall. */
function tellHolder(place: ChatPlace, { stallId, userId }: StallTicketRow, content: string, leads = false) {
  const { title } = findStall(place.db, stallId)
  notifyAbout(place, 'stall', leads ? stallId : undefined, { userId, side: 'member' }, `「${title}」${content}`)
}

/** Whoever gives their number back knows. */
export function tellOfLostNumber(call: SignedInCall, ticket: StallTicketRow, content: string) {
  if (ticket.userId !== call.user.id) tellHolder(call, ticket, `${ticket.serialNo}号${content}`)
}

/** Before a stall is over, but once its line is settled: whoever has ordered there hears of their order. */
export function tellLineOfEnd(call: SignedInCall, stallId: number) {
  for (const ticket of ticketsOf(call.db, stallId)) {
    if (ticket.status === queueState.waiting) tellOfLostNumber(call, ticket, '因摊位结束已取消')
  }
}

/** No clock runs here: whoever is online next sees to it that people hear of their turn. */
export function tellTurns(place: ChatPlace) {
  for (const { ticket, end } of newTurns(place)) {
    // What isn't paid online by then is closed with the turn.
    const isOnline = findStall(place.db, ticket.stallId).paymentType === collection.platform
    const wanted = isOnline ? '下单并付款' : '下单'
    tellHolder(place, ticket, `轮到您的${ticket.serialNo}号了，请在${dateTime(end).slice(11, 16)}前${wanted}`, true)
  }
}

/** Whoever may hand the goods out. Not of an order of their own. */
function toSellers(place: ChatPlace, order: StallOrderRow, content: string) {
  for (const userId of sellersOf(place.db, order.stallId)) {
    if (userId === order.userId) continue
    notifyAbout(place, 'stallOrder', order.id, { userId, side: 'seller' }, content)
  }
}

export const tellSellers = (place: ChatPlace, order: StallOrderRow, content: string) =>
  toSellers(place, order, aboutOrder(place, order, content))

/** Of an order whose number tells them nothing yet. */
export const tellOfNew = (place: ChatPlace, order: StallOrderRow, content: string) =>
  toSellers(place, order, `「${findStall(place.db, order.stallId).title}」${content}`)
