import type { storeOrders } from '@/areas/store/orders/kind'
import type { ButtonOf, OrderView } from '@/commerce/orders/orderKind'
import { storeRole } from '@/utils/codes'
import { roleOf } from '@/utils/roleOf'

type Button = ButtonOf<typeof storeOrders>

const cancelling = '取消订单' satisfies Button

/**
 * Who looks at an order: what opens the page says what they are to its store. Without a role that is its buyer; the
 * server tests every right again.
 */
export function storeOrderView({ userRole, auths }: { userRole?: string; auths?: string }) {
  const role = roleOf(userRole) ?? storeRole.buyer
  const isOwner = role === storeRole.owner
  const hasRights = Boolean(auths) && auths !== 'false'
  const isSeller = isOwner || hasRights
  /** Who helps with the orders may cancel them; who helps with the goods buys like anybody, but can't take it back. */
  const mayUse = (button: Button) =>
    isOwner || (isSeller ? button === cancelling : role === storeRole.buyer || button !== cancelling)
  return { role, isSeller, side: isSeller ? 'seller' : 'buyer', mayUse } satisfies OrderView<Button> &
    Record<string, unknown>
}
