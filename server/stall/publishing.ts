import { stallState } from '../../src/utils/codes'
import { goodsOf } from '../commerce/catalogue'
import { isSoldOut } from '../commerce/figures'
import { copyCatalogue, removeCatalogue, takeOffSale } from '../commerce/goodsRules'
import { checkPayee } from '../commerce/listingForm'
import type { Db } from '../core'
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
export function copyStall(db: Db, { id, ...stall }: StallRow, now: number) {
  const copy = db(stalls).add({ ...newStall(stall.ownerId, now, stall), status: stallState.draft })
  copyCatalogue(db, stallCatalogue, id, copy.id)
  // On sale it would open sold out, without a word: among what waits it asks for a new stock.
  for (const row of goodsOf(db, stallCatalogue, copy.id)) {
    if (isSoldOut(db, stallCatalogue, row)) takeOffSale(db, stallCatalogue, row)
  }
  return copy
}

export function removeStall(db: Db, stall: StallRow) {
  const { id } = stall
  removeCatalogue(db, stallShop, id)
  for (const admin of adminsOf(db, id)) db(stallAdmins).remove(admin.id)
  if (ordersOf(db, id).length) Object.assign(stall, { status: stallState.ended, isRemoved: true })
  else db(stalls).remove(id)
}
