import { stallState } from '../../src/utils/codes'
import { copyCatalogue, removeCatalogue } from '../commerce/goodsRules'
import { checkPayee } from '../commerce/listingForm'
import type { Db, Town } from '../core'
import type { Person } from '../world/people'
import { stallCatalogue } from './catalogue'
import { ordersOf } from './orders'
import { isOpenAt } from './settleStall'
import { stallShop } from './shop'
import { stallAdmins, adminsOf } from './staff'
import { checkComplete } from './stallForm'
import { newStall, stalls, type StallRow } from './stalls'

/** Shows a draft to everybody, open or still waiting. One that opens by itself follows its hours. */
export function publish(owner: Person, stall: StallRow, openNow: boolean, now: number) {
  checkComplete(stall)
  checkPayee(owner, stall)
  const isOpen = stall.openType === 1 ? isOpenAt(stall, now) : openNow
  Object.assign(stall, { status: isOpen ? stallState.open : stallState.waiting, statusSince: now })
}

/** A draft with everything that can be sold again; orders, admins and the queue stay with the old one. */
export function copyStall(town: Town, { id, ...stall }: StallRow) {
  const row = newStall(stall.ownerId, town.clock.now(), stall)
  const copy = town.db(stalls).add({ ...row, status: stallState.draft })
  copyCatalogue(town, stallCatalogue, id, copy.id)
  return copy
}

export function removeStall(db: Db, stall: StallRow) {
  const { id } = stall
  removeCatalogue(db, stallShop, id)
  for (const admin of adminsOf(db, id)) db(stallAdmins).remove(admin.id)
  if (ordersOf(db, id).length) Object.assign(stall, { status: stallState.ended, isRemoved: true })
  else db(stalls).remove(id)
}
