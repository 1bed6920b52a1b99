import { memberRole } from '@/utils/codes'
import { roleOf } from '@/utils/roleOf'

/** Whether this role in a society or a circle runs it: the owner's and the helpers'. */
export const keepsOrder = (role: unknown) => (roleOf(role) ?? memberRole.member) < memberRole.member
