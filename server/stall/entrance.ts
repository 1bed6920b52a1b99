import { queueState, stallKind, stallState } from '../../src/utils/codes'
import { getCodeLabel } from '../../src/utils/codeTable'
import { Refusal, table, type Db, type Town } from '../core'
import { dayOf } from '../core/time'
import { checkNothingOwed } from './orders'
import { holderOf } from './queue'
import { settleStall } from './settleStall'
import type { StallRow } from './stalls'
import { ownTicket, ticketsOf } from './tickets'

/** Somebody who has scanned a stall's code may order there for the rest of the day. */
interface StallUnlockRow {
  id: number
  userId: number
  stallId: number
  day: string
}

const stallUnlocks = table<StallUnlockRow>('stallUnlocks')

const unlockOf = (db: Db, stallId: number, userId: number, now: number) =>
  db(stallUnlocks).filter((row) => row.stallId === stallId && row.userId === userId && row.day === dayOf(now))[0]

export function unlock({ db, clock }: Town, stallId: number, userId: number) {
  const now = clock.now()
  if (!unlockOf(db, stallId, userId, now)) db(stallUnlocks).add({ stallId, userId, day: dayOf(now) })
}

const lost: number[] = [queueState.timedOut, queueState.cancelled, queueState.passed]

/** Whose number has ended did scan: they hear what became of it. */
function whyNoNumber(db: Db, stallId: number, userId: number) {
  const last = ticketsOf(db, stallId)
    .filter((ticket) => ticket.userId === userId)
    .at(-1)
  if (!last || !lost.includes(last.status)) return '请先扫描摊位动态码排队取号'
  return `您的${last.serialNo}号${getCodeLabel('StallQueueStatus', last.status)}，请重新扫码排号`
}

function checkTurn(db: Db, stallId: number, userId: number) {
  checkNothingOwed(db, stallId, userId)
  const ticket = ownTicket(db, stallId, userId)
  if (!ticket) throw new Refusal(whyNoNumber(db, stallId, userId))
  const { serialNo, status } = ticket
  if (status === queueState.paid) throw new Refusal(`您的${serialNo}号订单待核销，确认收货后可重新排号`)
  if (status === queueState.verified) throw new Refusal('请先确认收货，再重新排号')
  if (holderOf(db, stallId) !== ticket) throw new Refusal(`您是${serialNo}号，还没有轮到您下单，请耐心等待`)
}

/** Who may order at a stall now: tested before the cart is sent, when it is confirmed, and when it is bought. */
export function checkEntrance({ db, clock }: Town, stall: StallRow, userId: number) {
  const { status, type } = settleStall(stall, clock.now())
  if (status !== stallState.open) throw new Refusal(`摊位${getCodeLabel('StallStatus', status)}，不能下单`)
  if (type === stallKind.scan && !unlockOf(db, stall.id, userId, clock.now())) {
    throw new Refusal('请先扫描摊位二维码，解锁下单权限')
  }
  if (type === stallKind.queue) checkTurn(db, stall.id, userId)
}
