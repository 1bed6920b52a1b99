import { articleOrigin } from '../../src/utils/codes'
import { sameId, type Id, type Town } from '../core'
import { circleMembers } from './circles'
import { societyMembers } from './societies'

/** Who belongs to the place of a post, by the post's `originType`. */
export const memberTables = { [articleOrigin.society]: societyMembers, [articleOrigin.circle]: circleMembers }

/** Where a post or a comment stands. */
export interface Origin {
  originType: number
  originId: Id | null
}

export const standsInPlace = <Post extends { originType: number }>(
  post: Post,
): post is Post & { originType: keyof typeof memberTables } => post.originType in memberTables

/** Also somebody on the blacklist, or who left while muted; nobody where a post stands in no society or circle. */
export const memberOf = ({ db }: Pick<Town, 'db'>, origin: Origin, userId: number | undefined) =>
  standsInPlace(origin)
    ? db(memberTables[origin.originType]).filter(
        (row) => sameId(row.placeId, origin.originId) && row.userId === userId,
      )[0]
    : undefined
