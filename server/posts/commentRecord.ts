import type { ArticleInteract } from '../../src/api/articleInteract'
import { timeAgo } from '../core/time'
import type { ArticleRow } from './articles'
import type { CommentRow } from './comments'
import { sizeOf } from '../world/crowds'
import { people, type Person } from '../world/people'
import { societies, societyMembers } from '../society/societies'
import type { Town } from '../core'
import { belongs, isMuted } from '../society/members'
import { memberOf } from '../society/placeMembers'

export function commentRecord(
  town: Town,
  post: ArticleRow,
  comment: CommentRow,
  reader: Person | undefined,
): ArticleInteract {
  const { db, clock } = town
  const writer = db(people).find(comment.userId)
  const society = db(societyMembers).filter((row) => row.userId === comment.userId && belongs(row))[0]
  const member = memberOf(town, post, comment.userId)
  const likeCount = sizeOf(comment.likes)
  return {
    id: comment.id,
    parentId: comment.parentId,
    userId: comment.userId,
    userName: writer?.name ?? '',
    profilePictureUrl: writer?.profilePictureUrl ?? '',
    corporationName: society && db(societies).find(society.placeId)?.name,
    content: comment.content,
    interactFiles: comment.files,
    createTime: timeAgo(comment.time, clock.now()),
    // Left out of comments that nobody has liked yet.
    ...(likeCount && { likeCount }),
    isLiked: comment.likes.known.has(reader?.id ?? 0),
    hidden: comment.isHidden ? 1 : 0,
    isBanSpeak: isMuted(town, member),
    isBlacked: Boolean(member?.isBlack),
    replyUserName: db(people).find(comment.replyUser)?.name,
  }
}
