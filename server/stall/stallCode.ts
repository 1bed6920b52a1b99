import { createHmac, randomBytes } from 'node:crypto'
import type { StallCode } from '../../src/api/booth'
import { stallKind, stallState } from '../../src/utils/codes'
import { Refusal, text, type Db } from '../core'
import type { Caller } from '../world/people'
import { unlock } from './entrance'
import { takeTicket } from './queue'
import { settleStall } from './settleStall'
import { stalls, type StallRow } from './stalls'
import { noteVisit } from './visits'

/** Codes are worked out, not kept: a new server has new ones. */
const secret = randomBytes(16)

const second = 1000
const turnover = 15 * second
/** A code that was on the counter when somebody raised their phone still counts this long after it has changed. */
const afterlife = 30 * second

/** The one on the table stays; that of a queue changes, so that only who stands there can take a number. */
function codeOf({ id, type }: StallRow, now: number) {
  const part = type === stallKind.queue ? Math.floor(now / turnover) : 0
  return createHmac('sha256', secret).update(`${id} ${part}`).digest('hex').slice(0, 12)
}

/** Nothing more: a dense code can't be read from a metre away. */
export const stallCode = (stall: StallRow, now: number): StallCode => ({
  id: stall.id,
  type: stall.type,
  code: codeOf(stall, now),
})

const findScanned = (db: Db, { id, orderType }: Record<string, unknown>) => {
  const stall = db(stalls).find(id)
  if (orderType === 'StallOrder') throw new Refusal('这是订单核销码，请交给摊主扫描')
  if (!stall) throw new Refusal('摊位码无效')
  if (stall.status === stallState.ended) throw new Refusal('摊位已结束')
  return stall
}

/** Lets whoever scanned a stall's code order there, or gives them a number in its queue. */
export function scanStall(caller: Caller, body: Record<string, unknown>) {
  const { db, clock, user } = caller
  const now = clock.now()
  const stall = settleStall(findScanned(db, body), now)
  const code = text(body.code, { name: '摊位码' })
  const accepted = [now, now - turnover, now - afterlife].map((moment) => codeOf(stall, moment))
  if (!accepted.includes(code)) {
    throw new Refusal(stall.type === stallKind.queue ? '动态码已过期，请重新扫描' : '摊位码已失效，请重新扫描')
  }
  noteVisit(db, stall.id, user)
  if (stall.type === stallKind.queue) takeTicket(caller, stall, user.id)
  else unlock(caller, stall.id, user.id)
}
