import { queueState } from '../../src/utils/codes'
import { table, type Db } from '../core'

/** Somebody's place in the line of a stall. */
export interface StallTicketRow {
  id: number
  stallId: number
  userId: number
  serialNo: number
  /** The day on which it was taken, "2026-08-01". */
  day: string
  /** A value of `queueState`. */
  status: number
  orderId?: number
  /** Since when it is its holder's turn to order. */
  turnSince?: number
  /** The `turnSince` that they know of: a turn that begins anew is news again. */
  knownTurn?: number
}

export const stallTickets = table<StallTicketRow>('stallTickets', undefined, { firstId: 310001 })

const { waiting, ordered, paid, verified } = queueState
const inLine: number[] = [waiting, ordered, paid, verified]

/** In the order of their numbers. */
export const ticketsOf = (db: Db, stallId: number) =>
  db(stallTickets)
    .filter((ticket) => ticket.stallId === stallId)
    .sort((a, b) => a.serialNo - b.serialNo)

/** Who still has to order or to pay: the first of them has the turn. */
export const isOrdering = ({ status }: StallTicketRow) => status === waiting || status === ordered

/** The one with which somebody stands in line. They get the next when they have confirmed what this one brought. */
export const ownTicket = (db: Db, stallId: number, userId: number | undefined) =>
  db(stallTickets).filter((row) => row.stallId === stallId && row.userId === userId && inLine.includes(row.status))[0]

export const ticketOf = (db: Db, orderId: number) => db(stallTickets).filter((row) => row.orderId === orderId)[0]
