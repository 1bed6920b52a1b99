import type { Town } from '../core'
import type { Person } from '../world/people'
import type { ArticleRow } from './articles'
import { comments } from './comments'
import { blockRefusal } from './rules'

/** The comments that a reader finds under a post. What answers one out of sight is out of sight with it. */
export function shownComments(town: Town, post: ArticleRow, reader: Person | undefined, { withHidden = false } = {}) {
  const rows = town.db(comments).filter((row) => row.articleId === post.id && (withHidden || !row.isHidden))
  // Asked once for each writer: under some posts a few people have written thousands.
  const writers = [...new Set(rows.map(({ userId }) => userId))]
  const readable = new Set(writers.filter((writer) => !blockRefusal(town, post, writer, reader)))
  const shown = rows.filter(({ userId }) => readable.has(userId))
  const ids = new Set(shown.map(({ id }) => id))
  return shown.filter(({ parentId }) => !parentId || ids.has(parentId))
}
