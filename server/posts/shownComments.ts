import type { Town } from '../core'
import type { Person } from '../world/people'
import type { ArticleRow } from './articles'
import { comments, type CommentRow } from './comments'
import { blockRefusal } from './rules'

/** The comments that a reader finds under a post. What answers one out of sight is out of sight with it. */
export function shownComments(town: Town, post: ArticleRow, reader: Person | undefined, { withHidden = false } = {}) {
  const { find, filter } = town.db(comments)
  const isShown = ({ isHidden, userId }: CommentRow) =>
    (withHidden || !isHidden) && !blockRefusal(town, post, userId, reader)
  return filter((row) => {
    if (row.articleId !== post.id || !isShown(row)) return false
    const root = find(row.parentId)
    return !root || isShown(root)
  })
}
