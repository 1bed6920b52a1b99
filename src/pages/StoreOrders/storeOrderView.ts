import { storeRole } from '@/utils/codes'
import { roleOf } from '@/utils/roleOf'

/**
 * Who looks at an order: what opens the page says what they are to its store. Without a role that is its buyer; the
 * server tests every right again.
 */
export function storeOrderView({ userRole, auths }: { userRole?: string; auths?: string }) {
  const role = roleOf(userRole) ?? storeRole.buyer
  const hasRights = Boolean(auths) && auths !== 'false'
  return { role, hasRights, isSeller: role === storeRole.owner || hasRights }
}
