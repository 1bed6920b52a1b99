import { notifyUser } from '../chat/systemMessages'
import type { ChatPlace } from '../chat/rules'
import type { ArticleRow } from './articles'
import { people, type Person } from '../world/people'
import { hasBlocked } from '../world/relations'
import { maySee } from './rules'

const likeOrCollect = 4
const comment = 6

const about = (post: ArticleRow, from: Person) => ({
  fromUserId: from.id,
  fromUserName: from.name,
  fromUserAvatar: from.profilePictureUrl,
  articleId: post.id,
  articleTitle: post.title || post.content,
  articlePic: post.coverImgUrl || post.files[0],
})

/** Nobody hears of what they did themselves, nor of somebody whom they have blocked, nor of a post kept from them. */
const hearsOf = (place: ChatPlace, post: ArticleRow, userId: number, from: Person) =>
  userId !== from.id && !hasBlocked(place.db, userId, from.id) && maySee(place, post, place.db(people).find(userId))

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
  { content, mentioned, answered }: { content: string; mentioned: number[]; answered: number | null },
) {
  const titles = new Map<number, string>([[post.userId, '']])
  if (answered) titles.set(answered, 'F2')
  for (const id of mentioned) titles.set(id, 'F1')
  for (const [userId, title] of titles) {
    if (!hearsOf(place, post, userId, from)) continue
    notifyUser(place, userId, 'system_message_comment', {
      ...about(post, from),
      messageOrigin: comment,
      title,
      content,
    })
  }
}
