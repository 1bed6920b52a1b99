import { queueState } from '../../src/utils/codes'
import type { Seed } from '../core'
import { dayOf } from '../core/time'
import { personNamed } from '../world/people'
import { busyStall, sampleLine } from './sampleLine'
import { sampleOrderId } from './sampleOrders'
import { stallNamed } from './stalls'

export function sampleTickets({ db, now }: Seed) {
  const { id: stallId } = stallNamed(db, busyStall)
  return sampleLine.map(({ serialNo, buyer, state, minutes, goods }) => ({
    stallId,
    serialNo,
    userId: personNamed(db, buyer).id,
    status: queueState[state],
    orderId: goods ? sampleOrderId(busyStall, serialNo) : undefined,
    turnSince: minutes && now - minutes * 60_000,
    day: dayOf(now),
  }))
}
