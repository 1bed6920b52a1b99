import { systemMessageRecords, type SystemMessageRow } from '../chat/chats'
import { asHtml } from '../../src/utils/asHtml'
import { notifyUser } from '../chat/systemMessages'
import type { ChatPlace } from '../chat/rules'
import type { Town } from '../core'
import { articles, type ArticleRow } from './articles'
import { comments, type CommentRow } from './comments'
import { people, type Person } from '../world/people'
import { blockBetween } from '../world/relations'
import { blockRefusal, isOut, maySee } from './rules'

const likeOrCollect = 4
const follow = 5
const comment = 6

const about = (post: ArticleRow, from: Person) => ({
  fromUserId: from.id,
  fromUserName: from.name,
  fromUserAvatar: from.profilePictureUrl,
  articleId: post.id,
  articleTitle: post.title || post.content,
  articlePic: post.coverImgUrl || post.files[0],
})

/**
 * Nobody hears of what they did themselves, nor of somebody when one has blocked the other, nor of a post kept from them,
 * nor of an answer to a comment that is.
 */
function hearsOf(place: ChatPlace, post: ArticleRow, userId: number, from: Person, rootWriter?: number) {
  const person = place.db(people).find(userId)
  if (userId === from.id || blockBetween(place.db, userId, from.id)) return false
  return maySee(place, post, person) && !blockRefusal(place, post, rootWriter, person)
}

/**
 * What somebody has heard is out of sight while a block keeps them apart from its sender, or from whoever wrote the post
 * or the comment that it stands under.
 */
export function isStillShown(town: Town, notice: SystemMessageRow, user: Person) {
  const { messageOrigin, fromUserId, articleId, rootWriter } = notice
  if (![likeOrCollect, follow, comment].includes(messageOrigin)) return true
  if (blockBetween(town.db, user.id, fromUserId)) return false
  const post = town.db(articles).find(articleId)
  return !post || ![post.userId, rootWriter].some((writer) => blockRefusal(town, post, writer, user))
}

export function tellOfLike(place: ChatPlace, post: ArticleRow, from: Person, content: string) {
  if (!hearsOf(place, post, post.userId, from)) return
  const notice = { ...about(post, from), messageOrigin: likeOrCollect, content }
  notifyUser(place, post.userId, 'system_message_like_collect', notice)
}

/** Tells everybody whom a comment concerns, each once: as a mention first, else as a reply, else as a comment. */
export function tellOfComment(
  place: ChatPlace,
  post: ArticleRow,
  from: Person,
  { content, parentId, replyUser }: CommentRow,
  mentioned: number[],
) {
  const rootWriter = place.db(comments).find(parentId)?.userId
  const titles = new Map<number, string>([[post.userId, '']])
  if (replyUser) titles.set(replyUser, 'F2')
  for (const id of mentioned) titles.set(id, 'F1')
  for (const [userId, title] of titles) {
    if (!hearsOf(place, post, userId, from, rootWriter)) continue
    notifyUser(place, userId, 'system_message_comment', {
      ...about(post, from),
      messageOrigin: comment,
      title,
      content,
      rootWriter,
    })
  }
}

const mentionInPost = 'F3'

/**
 * Tells those whom a post names that it is out, each once. No clock runs here: whoever publishes, or is online when a
 * post comes out, sees to it.
 */
export function settleMentions(place: ChatPlace) {
  const { db } = place
  for (const post of db(articles).filter((row) => Boolean(row.isNews) && isOut(place, row))) {
    post.isNews = false
    const author = db(people).find(post.userId)!
    const told = db(systemMessageRecords).filter(
      ({ articleId, title }) => articleId === post.id && title === mentionInPost,
    )
    for (const userId of post.atUserIds) {
      if (told.some((notice) => notice.userId === userId) || !hearsOf(place, post, userId, author)) continue
      notifyUser(place, userId, 'system_message_comment', {
        ...about(post, author),
        messageOrigin: comment,
        title: mentionInPost,
        content: asHtml(post.content),
      })
    }
  }
}
