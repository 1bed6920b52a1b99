import type { Article, ArticleDraft, ArticleRow as ArticleCard } from '../../src/api/article'
import { articleOrigin } from '../../src/utils/codes'
import { anyone, ok, page, refuse, Refusal, route, sameId, signedIn, text, type Id, type Town } from '../core'
import { readDateTime } from '../core/time'
import { settleMentions } from '../posts/notices'
import { readArticle } from '../posts/readArticle'
import { articleRecord, card, commentCounts, draftRecord, listedArticles } from '../posts/articleRecords'
import { moderates, postGone, publishRefusal, shownArticle } from '../posts/rules'
import { activities, belongsTo } from '../society/activities'
import { articles, type ArticleRow } from '../posts/articles'
import { comments } from '../posts/comments'
import { nobody, sizeOf } from '../world/crowds'
import type { Person } from '../world/people'
import { followedBy } from '../world/relations'
import { searchable, tags } from '../world/tags'

route('article/selectArticleByLike', anyone, ({ user, body, ...town }) => {
  const { tagId, originType, originId, orderType } = body
  const activity = body.activityId === undefined ? undefined : town.db(activities).find(body.activityId)
  const words = searchable(text(body.keywords, { name: '关键词', least: 0, most: 100 }))
  const rows = listedArticles(town, user, Boolean(body.isVisible)).filter(
    (post) =>
      (!tagId || post.tagIds.some((id) => sameId(id, tagId as Id))) &&
      standsIn(post, originType) &&
      (!originId || sameId(post.originId, originId as Id)) &&
      hasMark(post, body) &&
      (!body.isVisible || moderates(town, post, user)) &&
      (body.activityId !== undefined || body.type === undefined || post.type === Number(body.type)) &&
      (!activity || belongsTo(post, activity)) &&
      (!words || searchText(town, post).includes(words)),
  )
  const isHot = activity ? Number(body.type) === hottest : asksForHotSocietyPosts(body)
  const rank = ranking(town, isHot ? mostLiked : Number(orderType))
  if (rank) rows.sort((a, b) => rank(b) - rank(a))
  // A society or a circle shows first what its owners have pinned; a circle goes on with the best liked.
  else if (originId && orderType === undefined) {
    const fame = (post: ArticleRow) => (post.originType === articleOrigin.circle ? sizeOf(post.likes) : 0)
    rows.sort((a, b) => Number(b.isTop) - Number(a.isTop) || fame(b) - fame(a))
  }
  return ok<ArticleCard[]>(page(rows, body).map((post) => card(town, post, user)))
})

/** Asked for both marks, a list holds what has either. */
const hasMark = (post: ArticleRow, { isTop, isQuantity }: Record<string, unknown>) =>
  (!isTop && !isQuantity) || Boolean((isTop && post.isTop) || (isQuantity && post.isQuantity))

/** A giveaway is announced in the home feed, like any plain post. */
const standsIn = (post: ArticleRow, originType: unknown) =>
  originType === undefined ||
  Number(originType) === (post.originType === articleOrigin.giveaway ? articleOrigin.feed : post.originType)

const searchText = ({ db }: Town, { title, content, tagIds }: ArticleRow) =>
  searchable([title, content, ...tagIds.map((id) => `#${db(tags).find(id)?.name ?? ''}`)].join('\n'))

/** The posts of all societies, neither searched nor put in an order. */
const asksForHotSocietyPosts = ({ originType, originId, selectType, orderType }: Record<string, unknown>) =>
  Number(originType) === articleOrigin.society && !originId && selectType === undefined && orderType === undefined

const mostLiked = 1
/** The `type` of an activity's posts: any other lists the newest first. */
const hottest = 0

/** 1 most likes, 2 most comments, 3 most collects. */
function ranking(town: Town, orderType: number): ((post: ArticleRow) => number) | undefined {
  if (orderType === mostLiked) return (post) => sizeOf(post.likes)
  if (orderType === 3) return (post) => sizeOf(post.collects)
  if (orderType !== 2) return undefined
  const counts = commentCounts(town)
  return (post) => counts.get(post.id) ?? 0
}

route('article/getMyAttentionArticleList', anyone, ({ user, body, ...town }) => {
  const authors = user ? followedBy(town.db, user.id) : []
  const rows = listedArticles(town, user).filter(
    (post) => standsIn(post, body.originType) && authors.some((id) => sameId(id, post.userId)),
  )
  return ok<ArticleCard[]>(page(rows, body).map((post) => card(town, post, user)))
})

route('article/getArticle', anyone, ({ user, body, ...town }) =>
  ok<Article>(articleRecord(town, shownArticle(town, body.id, user), user)),
)

route('article/getDraftList', signedIn, ({ user, body, ...town }) => {
  const rows = town
    .db(articles)
    .filter((post) => post.isDraft && post.userId === user.id)
    .sort((a, b) => b.time - a.time)
  return ok<ArticleCard[]>(page(rows, body).map((post) => card(town, post, user)))
})

route('article/getDraftData/:id', signedIn, ({ user, params, ...town }) => {
  const draft = town.db(articles).find(params.id)
  return draft?.isDraft && draft.userId === user.id ? ok<ArticleDraft>(draftRecord(town, draft)) : refuse('草稿不存在')
})

const untouched = { isTop: false, isQuantity: false, isHidden: false }
const fresh = (user: Person) => ({ ...untouched, userId: user.id, likes: nobody(), collects: nobody() })

route('article/preArticleCreate', signedIn, ({ user, body, ...town }) => {
  const written = readArticle(town, user, body)
  const draft = town.db(articles).add({ ...written, ...fresh(user), isDraft: true, time: town.clock.now() })
  return ok<Id>(draft.id, '保存成功')
})

route('article/updateArticle', signedIn, ({ user, body, ...town }) => {
  const draft = town.db(articles).find(body.id)
  if (!draft?.isDraft || draft.userId !== user.id) return refuse('草稿不存在')
  Object.assign(draft, readArticle(town, user, body), { time: town.clock.now() })
  return ok(null, '保存成功')
})

route('article/pubArticle', signedIn, ({ user, body, ...town }) => {
  const known = body.id ? town.db(articles).find(body.id) : undefined
  if (body.id && known?.userId !== user.id) return refuse(postGone)
  const written = readArticle(town, user, body)
  if (!written.title) throw new Refusal('请输入标题')
  if (!written.content.trim()) throw new Refusal('请输入内容')
  const refusal = publishRefusal(town, user, written, known)
  if (refusal) return refuse(refusal)
  const moves = known && !(known.originType === written.originType && sameId(known.originId, written.originId))
  if (moves && known.isHidden) return refuse('动态已被隐藏，不能换到别处发布')
  const now = town.clock.now()
  const due = readDateTime(written.scheduledPut) ?? 0
  const wasOut = known && !known.isDraft && known.time <= now
  if (wasOut && due > now) return refuse('动态已发布，不能再定时发布')
  // A post that people have read keeps its place among the others; a time that has passed means now.
  const time = wasOut ? known.time : Math.max(due, now)
  // What stood on top in one circle is a post like any other in the next.
  const published = { ...written, ...(moves && untouched), time, isDraft: false, isNews: true }
  // Its own time stands on it, not one that had passed.
  if (due <= now) Object.assign(published, { scheduled: 0, scheduledPut: '' })
  const post = known ? Object.assign(known, published) : town.db(articles).add({ ...published, ...fresh(user) })
  settleMentions(town)
  return ok<Id>(post.id, '发布成功')
})

route(
  'article/deleteArticle/:id',
  signedIn,
  ({ user, params, db }) => {
    const post = db(articles).find(params.id)
    if (!post) return refuse(postGone)
    if (post.userId !== user.id) return refuse('只能删除自己的内容')
    db(articles).remove(post.id)
    for (const comment of db(comments).filter(({ articleId }) => articleId === post.id)) db(comments).remove(comment.id)
    return ok(null, '删除成功')
  },
  { method: 'DELETE' },
)
