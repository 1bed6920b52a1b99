import { memberRole } from './codes'
import { hasAuth } from './validate'

/**
 * A role in a shop, a society or a circle as its code; nothing for who has none. It comes as a number, as a text of a
 * query, as null, empty or -1, and 0 is the owner: `Number(null)` would hand over the shop.
 */
export const roleOf = (value: unknown) => (/^\d+$/.test(String(value)) ? Number(value) : undefined)

/**
 * Whether somebody may do this in a group-buy or at a stall: its owner may do everything, an admin what their rights hold.
 * `right`: a value of `GroupAdminPermission`. Personal stores go by roles alone.
 */
export const hasRight = ({ role, auths }: { role?: unknown; auths?: string | null }, right: number) =>
  roleOf(role) === memberRole.owner || hasAuth(auths, right)
