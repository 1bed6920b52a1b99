import type { BoothQueue } from '../../src/api/boothQueue'
import { GroupAdminPermission, memberRole } from '../../src/utils/codes'
import { noRight, type SignedInCall } from '../commerce/catalogue'
import { anyone, ok, page, Refusal, route, signedIn, type Db } from '../core'
import { dateTime } from '../core/time'
import { cancelTicket, lineOf, passTicket, settleStalls, turnSince } from '../stall/queue'
import { findStall, hasRight, roleIn } from '../stall/staff'
import { refundOf, tellBuyer, tellOfLostNumber } from '../stall/tell'
import { ownTicket, stallTickets, type StallTicketRow } from '../stall/tickets'
import type { Person } from '../world/people'

/** Everybody may watch a queue; who stands there is nobody's business but theirs and the stall's. */
function ticketRecord(db: Db, ticket: StallTicketRow, reader: Person | undefined): BoothQueue {
  const { id, serialNo, status, orderId } = ticket
  const stall = findStall(db, ticket.stallId)
  const since = turnSince(stall, ticket)
  const knows = ticket.userId === reader?.id || roleIn(db, stall, reader).role !== memberRole.member
  return {
    id,
    serialNo,
    status,
    orderId: knows ? (orderId ?? null) : null,
    orderTime: since === undefined ? null : dateTime(since),
  }
}

route('boothQueue/select', anyone, (call) => {
  const { db, user, body } = call
  settleStalls(call)
  const statuses = (Array.isArray(body.statusList) ? body.statusList : []).map(Number)
  const rows = lineOf(call, findStall(db, body.boothId)).filter(({ status }) => statuses.includes(status))
  return ok<BoothQueue[]>(page(rows, body).map((ticket) => ticketRecord(db, ticket, user)))
})

route(
  'boothQueue/selectMyQueue/:id',
  signedIn,
  (call) => {
    settleStalls(call)
    const ticket = ownTicket(call.db, findStall(call.db, call.params.id).id, call.user.id)
    return ok<BoothQueue | null>(ticket ? ticketRecord(call.db, ticket, call.user) : null)
  },
  { method: 'GET' },
)

function ticketFor(call: SignedInCall, id: string, mayBeHolder: boolean) {
  const { db, user } = call
  settleStalls(call)
  const ticket = db(stallTickets).find(id)
  if (!ticket) throw new Refusal('排号不存在')
  const isSeller = hasRight(db, findStall(db, ticket.stallId), user, GroupAdminPermission.orders)
  if (!isSeller && !(mayBeHolder && ticket.userId === user.id)) throw new Refusal(noRight)
  return ticket
}

route('boothQueue/cancel/:id', signedIn, (call) => {
  const ticket = ticketFor(call, call.params.id, true)
  if (cancelTicket(call, ticket)) tellOfLostNumber(call, ticket, '已被摊主取消，请重新扫码排号')
  return ok(null, '取消成功')
})

route('boothQueue/passQueue/:id', signedIn, (call) => {
  const order = passTicket(call, ticketFor(call, call.params.id, false))
  if (order) tellBuyer(call, order, `已过号${refundOf(order)}`, 'stallHandover')
  return ok(null, '过号成功')
})
