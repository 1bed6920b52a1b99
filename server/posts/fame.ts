import type { Id, Town } from '../core'
import { sameId } from '../core'
import { sizeOf } from '../world/crowds'
import { commentCounts } from './articleRecords'
import { articles } from './articles'
import { isOut } from './rules'

const postsOf = (town: Town, userId: Id) =>
  town.db(articles).filter((post) => sameId(post.userId, userId) && isOut(town, post))

/** What somebody's best post has stirred: likes, collects and other people's comments together. */
export function hotScoreOf(town: Town, userId: Id) {
  const counts = commentCounts(town, userId)
  const scores = postsOf(town, userId).map(
    ({ id, likes, collects }) => sizeOf(likes) + sizeOf(collects) + (counts.get(id) ?? 0),
  )
  return Math.max(0, ...scores)
}

const enoughLikes = 10

/** Posts that count for the tasks of the check-in. */
export const effectivePostsOf = (town: Town, userId: Id) =>
  postsOf(town, userId).filter(({ likes }) => sizeOf(likes) >= enoughLikes).length
