import { collection, queueState, stallKind, stallOrderState, stallState } from '../../src/utils/codes'
import { Refusal, type Db, type Town } from '../core'
import { dayOf } from '../core/time'
import { checkNothingOwed, closeOrder, stallOrders, type StallOrderRow } from './orders'
import { settleStall } from './settleStall'
import { stalls, type StallRow } from './stalls'
import { isOrdering, ownTicket, stallTickets, ticketOf, ticketsOf, type StallTicketRow } from './tickets'

const minute = 60_000
const turn = 15 * minute
const timeToPay = 30 * minute
const halfDay = 12 * 60 * minute

const isOpen = ({ status }: StallRow) => status === stallState.open

/** Whoever took a number for an opening that is over has gone home: nobody waits for them the next morning. */
const isOfToday = ({ clock }: Town, stall: StallRow, { day }: StallTicketRow) =>
  day >= dayOf(isOpen(stall) ? stall.statusSince : clock.now())

/** Midnight alone ends no day: what was ordered just before it is paid and handed out after it. */
const isOfFormerDay = ({ clock }: Town, { time }: StallOrderRow) =>
  dayOf(time) < dayOf(clock.now()) && time + halfDay <= clock.now()

/** Its day is over, and nobody says that anything has been sent to its seller's codes. */
const isLeftUnpaid = (town: Town, order: StallOrderRow) =>
  order.status === stallOrderState.unpaid &&
  order.paymentType === collection.ownCodes &&
  !order.vouchers.length &&
  isOfFormerDay(town, order)

const orderOf = (db: Db, { orderId }: StallTicketRow) =>
  orderId === undefined ? undefined : db(stallOrders).find(orderId)

/**
 * Ends the numbers of former days, gives the turn to the first who has still to order or to pay, and ends it when its
 * time is over. While the stall is closed nobody's time runs; opening starts the turn anew, but not that of an order left
 * unpaid on another day.
 */
function settleQueue(town: Town, stall: StallRow) {
  const { db, clock } = town
  const { statusSince } = stall
  for (const ticket of ticketsOf(db, stall.id)) {
    // Most numbers of a long day are over: nobody asks for their dates.
    const isOld = () => !isOfToday(town, stall, ticket)
    const order = orderOf(db, ticket)
    if (order && isLeftUnpaid(town, order) && isOld()) closeOrder(db, order, stallOrderState.timedOut)
    if (ticket.status === queueState.waiting && (stall.status === stallState.ended || isOld()))
      Object.assign(ticket, { status: queueState.timedOut, orderId: order?.id })
  }
  const last = isOpen(stall) ? clock.now() : statusSince
  let free = clock.now()
  for (const ticket of ticketsOf(db, stall.id).filter(isOrdering)) {
    const since = ticket.turnSince ?? free
    const startsAnew = isOpen(stall) && isOfToday(town, stall, ticket)
    ticket.turnSince = startsAnew ? Math.max(since, statusSince) : since
    const end = ticket.turnSince + turn
    if (end > last) return
    const order = orderOf(db, ticket)
    // On its seller's codes it may be paid already, as far as its buyer knows: it waits for proofs, but not in the line.
    if (order?.paymentType === collection.platform) closeOrder(db, order, stallOrderState.timedOut)
    Object.assign(ticket, { status: queueState.timedOut, orderId: order?.id })
    free = end
  }
}

/** Since when its holder's turn runs, or ran. While the stall is closed nobody's does. */
export const turnSince = (stall: StallRow, ticket: StallTicketRow) =>
  !isOrdering(ticket) || isOpen(stall) ? ticket.turnSince : undefined

/** The same for an order from a queue. */
export function turnOf(db: Db, stall: StallRow, orderId: number) {
  const ticket = ticketOf(db, orderId)
  return ticket && turnSince(stall, ticket)
}

/** No timer ends turns and orders: whoever wants to know of stock, orders or a queue lets the clock do it first. */
export function settleStalls(town: Town) {
  const { db, clock } = town
  for (const stall of db(stalls).all()) settleStall(stall, clock.now())
  const isLate = ({ status, paymentType, time }: { status: number; paymentType: number; time: number }) =>
    status === stallOrderState.unpaid && paymentType === collection.platform && time + timeToPay <= clock.now()
  for (const order of db(stallOrders).filter(isLate)) {
    const hasTurn = turnOf(db, db(stalls).find(order.stallId)!, order.id) !== undefined
    if (!hasTurn) closeOrder(db, order, stallOrderState.timedOut)
  }
  for (const stall of db(stalls).filter(({ type }) => type === stallKind.queue)) settleQueue(town, stall)
  // A stall may stay open for days: what has left its line has its own day to be paid.
  for (const order of db(stallOrders).filter((row) => isLeftUnpaid(town, row))) {
    const ticket = ticketOf(db, order.id)
    if (ticket && !isOrdering(ticket)) closeOrder(db, order, stallOrderState.timedOut)
  }
}

/** Whose turn it is. */
export const holderOf = (db: Db, stallId: number) => ticketsOf(db, stallId).find(isOrdering)

/** All numbers of a stall as they are served. Who paid on a former day may still come, but holds up nobody of today. */
export function lineOf(town: Town, stall: StallRow) {
  const isLeftOver = (ticket: StallTicketRow) =>
    ticket.status === queueState.paid &&
    (!isOfToday(town, stall, ticket) || isOfFormerDay(town, orderOf(town.db, ticket)!))
  return ticketsOf(town.db, stall.id).sort((a, b) => Number(isLeftOver(a)) - Number(isLeftOver(b)))
}

/** Who is served next, or has paid and may come at any moment. */
export const firstInLine = (town: Town, stall: StallRow) =>
  lineOf(town, stall).find((ticket) => isOrdering(ticket) || ticket.status === queueState.paid)

export const highestNumber = (db: Db, stallId: number) =>
  ticketsOf(db, stallId).reduce((highest, { serialNo }) => Math.max(highest, serialNo), 0)

/** Whoever scans again, because no answer came, keeps the number. */
export function takeTicket(town: Town, stall: StallRow, userId: number) {
  const { db, clock } = town
  // The number they had may be over by now, and nobody's turn begins before they came.
  settleStalls(town)
  const known = ownTicket(db, stall.id, userId)
  if (known?.status === queueState.verified) throw new Refusal('请先确认收货，再重新排号')
  if (known) return
  checkNothingOwed(db, stall.id, userId)
  const serialNo = highestNumber(db, stall.id) + 1
  const row = { stallId: stall.id, userId, serialNo, status: queueState.waiting, day: dayOf(clock.now()) }
  const ticket = db(stallTickets).add(row)
  settleStalls(town)
  // Whoever has the turn at once sees it.
  ticket.knownTurn = turnSince(stall, ticket)
}

/** Whose turn has come while they waited, each once, with the moment at which it ends. */
export function newTurns(town: Town) {
  const { db } = town
  // Every phone that is online brings this about, and mostly nobody stands in any line.
  if (!db(stallTickets).all().some(isOrdering)) return []
  settleStalls(town)
  return db(stalls)
    .filter((stall) => stall.type === stallKind.queue && isOpen(stall))
    .flatMap((stall) => {
      const ticket = holderOf(db, stall.id)
      if (ticket?.status !== queueState.waiting || ticket.knownTurn === ticket.turnSince) return []
      ticket.knownTurn = ticket.turnSince
      return { ticket, end: ticket.turnSince! + turn }
    })
}

/** Answers whether it wasn't done already. */
export function cancelTicket(town: Town, ticket: StallTicketRow) {
  const { waiting, ordered, paid, cancelled } = queueState
  if (ticket.status === cancelled) return false
  if (ticket.status === ordered) throw new Refusal('请先取消订单后再取消排队')
  if (ticket.status === paid) throw new Refusal('订单已支付，如需取消请联系摊主')
  if (ticket.status !== waiting) throw new Refusal('当前状态不能取消排队')
  ticket.status = cancelled
  settleStalls(town)
  return true
}

/** Whoever didn't come has lost the turn: their order ends, and what they paid goes back. */
export function passTicket(town: Town, ticket: StallTicketRow) {
  const { db } = town
  const { ordered, paid, passed } = queueState
  if (ticket.status === passed) return undefined
  if (ticket.status !== ordered && ticket.status !== paid) throw new Refusal('当前状态不能过号')
  const order = db(stallOrders).find(ticket.orderId)!
  closeOrder(db, order, ticket.status === paid ? stallOrderState.passed : stallOrderState.cancelled)
  Object.assign(ticket, { status: passed, orderId: order.id })
  settleStalls(town)
  return order
}
