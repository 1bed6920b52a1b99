import type { useGroupStore } from '@/stores/modes'
import { GroupAdminPermission, memberRole } from '@/utils/codes'
import { hasRight, roleOf } from '@/utils/roleOf'
import type { OrderView } from './orderKind'

/** Who looks at an order: what opens the page says what they are to its shop. */
interface OrderViewer {
  userRole?: number | string
  /** An admin's rights, "0,1,2" at most. */
  auths?: string
}

/**
 * The seller's side of an order shows to who runs the shop and is in the back office; who shops there has a buyer's.
 * The server tests every right again. `barred`: the buttons that who helps to run the shop lacks when they buy there.
 */
export const orderViewIn =
  <Button extends string>(useModes: typeof useGroupStore, barred: readonly Button[] = []) =>
  ({ userRole, auths }: OrderViewer) => {
    const role = roleOf(userRole) ?? memberRole.member
    const isBackOffice = role !== memberRole.member && useModes().IsPersonal === 1
    const mayManage = isBackOffice && hasRight({ role, auths }, GroupAdminPermission.orders)
    const mayUse = (button: Button) =>
      isBackOffice ? mayManage : role === memberRole.member || !barred.includes(button)
    return { side: isBackOffice ? 'seller' : 'buyer', mayUse, isBackOffice, mayManage } satisfies OrderView<Button> &
      Record<string, unknown>
  }
