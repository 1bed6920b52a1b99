import type { ArticleRow as ArticleCard } from '../../src/api/article'
import { articleOrigin } from '../../src/utils/codes'
import { anyone, ok, page, refuse, route, signedIn, signedInAnyAccount, type Call } from '../core'
import { card } from '../posts/articleRecords'
import { maySee } from '../posts/rules'
import { articles, type ArticleRow } from '../posts/articles'
import { people } from '../world/people'
import { blockBetween } from '../world/relations'

const { feed, giveaway, society, circle } = articleOrigin
const postsOfTab = [[feed, giveaway], [society], [circle]] as number[][]

/** The posts of a profile's tab; `kind` is where they belong: the home feed, a society, a circle. */
function answerCards({ user, params, body, ...town }: Call<'/:type/:kind'>, isListed: (post: ArticleRow) => boolean) {
  const kinds = postsOfTab[Number(params.kind)] ?? []
  const rows = town
    .db(articles)
    .filter((post) => kinds.includes(post.originType) && isListed(post) && maySee(town, post, user))
    .sort((a, b) => b.time - a.time)
  return ok<ArticleCard[]>(page(rows, body).map((post) => card(town, post, user)))
}

/** Also what is not due yet, hidden or private: to its author it is all there. */
route('userPersonal/getUserArticle/:type/:kind', signedInAnyAccount, (call) =>
  answerCards(call, (post) => post.userId === call.user.id),
)

route('userPersonal/getUserArticleByUserId/:type/:kind', anyone, (call) => {
  const author = call.db(people).find(call.body.id)
  if (!author) return refuse('用户不存在')
  const refusal = blockBetween(call.db, call.user?.id, author.id)
  if (refusal) return refuse(refusal)
  return answerCards(call, (post) => post.userId === author.id)
})

const interactions = { 0: 'likes', 2: 'collects' } as const

route('userPersonal/getUserInteractionArticle/:type/:kind', signedIn, (call) => {
  const interaction = interactions[Number(call.params.type) as keyof typeof interactions]
  if (!interaction) return refuse('类型错误')
  return answerCards(call, (post) => post[interaction].known.has(call.user.id))
})
