import { sameId, type Db, type Id } from '../core'
import { sizeOf } from '../world/crowds'
import { articles } from './articles'

/** Likes and collects that somebody's posts have received. */
export const praiseFor = (db: Db, userId: Id) =>
  db(articles)
    .filter((post) => sameId(post.userId, userId))
    .reduce((sum, { likes, collects }) => sum + sizeOf(likes) + sizeOf(collects), 0)
