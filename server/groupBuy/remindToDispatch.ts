import { remind } from '../chat/notifyAbout'
import type { SignedInCall } from '../commerce/catalogue'
import { unpaidWords } from '../commerce/dueNews'
import { Refusal } from '../core'
import { dispatchOf } from './dispatches'
import type { GroupOrderRow } from './orders'
import { stockToKeep } from './stockpile'
import { remindToAskForGoods, tellOtherOfParcel } from './tell'

/** Asks the members of these orders to ask for their goods or, where they have done so, to pay for the parcel. */
export function remindToDispatch(call: SignedInCall, orders: readonly GroupOrderRow[]) {
  const kept = stockToKeep(call.db, orders).flatMap(({ order, lines }) =>
    lines.map((line) => ({ order, parcel: dispatchOf(call.db, line) })),
  )
  if (!kept.length) throw new Refusal('没有待排发的商品')
  const toAskFor = new Set(kept.filter(({ parcel }) => !parcel).map(({ order }) => order))
  const toPay = new Set(kept.flatMap(({ parcel }) => parcel ?? []))
  for (const order of toAskFor) remindToAskForGoods(call, order)
  for (const parcel of toPay) remind(tellOtherOfParcel, call, parcel, unpaidWords)
}
