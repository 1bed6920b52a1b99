import type { ArticleInteract } from '../../src/api/articleInteract'
import { ClubActionType } from '../../src/utils/codes'
import { anyone, ok, page, pageOrAll, refuse, Refusal, route, signedIn, text, type Call, type Town } from '../core'
import { logStep } from '../society/placeLog'
import { commentRecord } from '../posts/commentRecord'
import { tellOfComment, tellOfLike } from '../posts/notices'
import { fileAddresses, idsOf } from '../posts/readArticle'
import { blockRefusal, commentRefusal, moderates, shownArticle } from '../posts/rules'
import { shownComments } from '../posts/shownComments'
import type { ArticleRow } from '../posts/articles'
import { comments, type CommentRow } from '../posts/comments'
import { nobody } from '../world/crowds'
import { people, type Person } from '../world/people'

function shownComment(town: Town, id: unknown, reader: Person) {
  const comment = town.db(comments).find(id)
  const post = comment && shownArticle(town, comment.articleId, reader)
  if (!post || (comment.isHidden && !moderates(town, post, reader))) throw new Refusal('评论不存在或已删除')
  for (const one of [comment, town.db(comments).find(comment.parentId)]) {
    if (one) refuseBlocked(town, post, one.userId, reader)
  }
  return comment
}

function refuseBlocked(town: Town, post: ArticleRow, writer: number, reader: Person) {
  const refusal = blockRefusal(town, post, writer, reader)
  if (refusal) throw new Refusal(refusal)
}

type Marked = Call<`${string}/:id`, typeof signedIn>

/** Each place that likes or collects has words of its own for it. */
const silently = () => ok(null, '')

/** One like and one collect a person, however often they are sent; only the first is news. */
function markArticle(kind: 'likes' | 'collects', news: string) {
  return (call: Marked) => {
    const post = shownArticle(call, call.params.id, call.user)
    const { known } = post[kind]
    if (!known.has(call.user.id)) tellOfLike(call, post, call.user, news)
    known.add(call.user.id)
    return silently()
  }
}

function unmarkArticle(kind: 'likes' | 'collects') {
  return (call: Marked) => {
    shownArticle(call, call.params.id, call.user)[kind].known.delete(call.user.id)
    return silently()
  }
}

route('articleInteract/likeArticle/:id', signedIn, markArticle('likes', '赞了你的动态'))
route('articleInteract/cancelLikeArticle/:id', signedIn, unmarkArticle('likes'))
route('articleInteract/collect/:id', signedIn, markArticle('collects', '收藏了你的动态'))
route('articleInteract/cancelCollect/:id', signedIn, unmarkArticle('collects'))

route('articleInteract/like/:id', signedIn, ({ user, params, ...town }) => {
  shownComment(town, params.id, user).likes.known.add(user.id)
  return silently()
})
route('articleInteract/cancelLike/:id', signedIn, ({ user, params, ...town }) => {
  shownComment(town, params.id, user).likes.known.delete(user.id)
  return silently()
})

/** All roots, newest first, each with the first of its replies; or one page of a root's replies, in their order. */
route('articleInteract/select', anyone, ({ user, body, ...town }) => {
  const post = shownArticle(town, body.articleId, user)
  // Moderators see hidden comments where they moderate, which is the post opened from its society or circle.
  const withHidden = body.entrance !== undefined && moderates(town, post, user)
  const shown = shownComments(town, post, user, { withHidden })
  const record = (comment: CommentRow) => commentRecord(town, post, comment, user)
  const repliesOf = (id: unknown) => shown.filter((row) => String(row.parentId) === String(id))

  if (body.parentId) {
    const replies = repliesOf(body.parentId)
    return ok<ArticleInteract[]>(page(replies, body).map(record))
  }
  const roots = shown.filter((row) => !row.parentId).reverse()
  const withReplies = roots.map((root) => {
    const replies = repliesOf(root.id)
    return { ...record(root), replyCount: replies.length, articleInteractDtos: replies.slice(0, 1).map(record) }
  })
  return ok<ArticleInteract[]>(pageOrAll(withReplies, body))
})

route('articleInteract/comment', signedIn, ({ user, body, ...town }) => {
  const post = shownArticle(town, body.articleId, user)
  const refusal = commentRefusal(town, post, user)
  if (refusal) return refuse(refusal)
  const files = fileAddresses(town, body.interactFiles, 1)
  const content = text(body.content, { name: '评论', least: 0, most: 20_000 })
  if (!files.length && !/\S/.test(content.replace(/<[^>]*>|&nbsp;/g, ''))) return refuse('评论内容不能为空')
  const answered = body.parentId ? shownComment(town, body.parentId, user) : undefined
  if (answered && answered.articleId !== post.id) return refuse('评论不存在或已删除')
  const replyUser = answered ? (town.db(people).find(body.replyUser)?.id ?? answered.userId) : null
  // Under somebody else's comment a reply may still be meant for who has blocked its writer.
  if (replyUser) refuseBlocked(town, post, replyUser, user)
  const comment = town.db(comments).add({
    articleId: post.id,
    userId: user.id,
    // There are two levels: an answer to a reply stands under the same root.
    parentId: answered ? (answered.parentId ?? answered.id) : null,
    replyUser,
    content,
    files,
    time: town.clock.now(),
    likes: nobody(),
    isHidden: false,
  })
  const mentioned = idsOf(body.atUserIds, '提到的好友', 50).filter((id) => town.db(people).find(id))
  tellOfComment(town, post, user, comment, mentioned)
  return ok<ArticleInteract>(commentRecord(town, post, comment, user), '评论成功')
})

const setHidden =
  (isHidden: boolean) =>
  ({ user, body, ...town }: Call<string, typeof signedIn>) => {
    const comment = shownComment(town, body.id, user)
    const post = shownArticle(town, comment.articleId, user)
    if (!moderates(town, post, user)) return refuse('无操作权限')
    if (isHidden && !comment.isHidden) logStep(town, post, ClubActionType.hideComment, comment)
    comment.isHidden = isHidden
    return ok(null, isHidden ? '已隐藏' : '已取消隐藏')
  }

route('articleInteract/hiddenComment', signedIn, setHidden(true))
route('articleInteract/cancelHiddenComment', signedIn, setHidden(false))
