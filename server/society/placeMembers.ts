import { circleMembers } from './circles'
import { societyMembers } from './societies'

/** Who belongs to the place of a post, by the post's `originType`. */
export const memberTables = { 1: societyMembers, 2: circleMembers }
