import { notifyAbout } from '../chat/notifyAbout'
import type { SignedInCall } from '../commerce/catalogue'
import type { DispatchRow } from './dispatches'
import { findGroupBuy } from './helpers'
import type { GroupOrderRow } from './orders'

const tell = (
  call: SignedInCall,
  order: GroupOrderRow,
  to: { userId: number; side: 'seller' | 'member' },
  content: string,
) =>
  to.userId !== call.user.id &&
  notifyAbout(call, 'groupOrder', order.id, to, `「${findGroupBuy(call.db, order.grouponId).title}」${content}`)

export const tellBuyer = (call: SignedInCall, order: GroupOrderRow, content: string) =>
  tell(call, order, { userId: order.userId, side: 'member' }, content)

/** Tells the side that didn't act. */
export const tellOther = (call: SignedInCall, order: GroupOrderRow, content: string) =>
  order.userId === call.user.id
    ? tell(call, order, { userId: findGroupBuy(call.db, order.grouponId).ownerId, side: 'seller' }, content)
    : tellBuyer(call, order, content)

export function tellOtherOfParcel(call: SignedInCall, dispatch: DispatchRow, content: string) {
  const { id, userId, ownerId, deliveryNo } = dispatch
  const to =
    userId === call.user.id ? { userId: ownerId, side: 'seller' as const } : { userId, side: 'member' as const }
  if (to.userId !== call.user.id) notifyAbout(call, 'dispatch', id, to, `排发订单${deliveryNo}${content}`)
}
