/*
 * Describes the search areas as data: a name, the component that lists the answers, and a function
 * per sort tab that turns the typed keyword into a query. The helpers above the table fix the
 * filter or the order first and take the keyword later, so a page can treat all areas alike.
 */
import type { ArticleQuery } from '@/api/article'
import type { BoothQuery } from '@/api/booth'
import type { GrouponQuery } from '@/api/groupon'
import { articleOrigin, groupBuyState, stallState } from '@/utils/codes'
import ArticleResultsList from './components/ArticleResultsList.vue'
import GroupFightResults from '@/components/GroupFightResults/GroupFightResults.vue'
import StallResults from '@/components/StallCard/StallResults.vue'
import UserResultsList from './components/UserResultsList.vue'

/**
 * Page and size are left out, as the functions here settle what is searched and not which part of
 * it is loaded.
 */
type Search<Query> = Omit<Query, 'page' | 'size'>

const posts = (originType: number) => {
  // Called twice: sorted(3) fixes the order, and the function it returns takes the keyword.
  // Without an argument orderType stays undefined.
  const sorted = (orderType?: number) => (keywords: string) =>
    ({ originType, selectType: 1, keywords, orderType }) satisfies Search<ArticleQuery>
  return { 推荐: sorted(), 最多点赞: sorted(1), 最多收藏: sorted(3), 最多评论: sorted(2) }
}

const groupBuys = (sortType: number) => (title: string) =>
  ({ title, sortType, status: groupBuyState.open, valid: 2 }) satisfies Search<GrouponQuery>

/**
 * Three states are asked for through statusList, whereas openStalls narrows the search to one
 * through status.
 */
const stalls = (title: string) =>
  ({ title, statusList: [stallState.waiting, stallState.open, stallState.closed] }) satisfies Search<BoothQuery>
const openStalls = (title: string) => ({ title, status: stallState.open }) satisfies Search<BoothQuery>

/** Where a keyword is looked up: the list that shows the answers, and what each of its sort tabs asks for. */
export const areas = [
  { name: '动态', list: ArticleResultsList, sorts: posts(articleOrigin.feed) },
  { name: '社团', list: ArticleResultsList, sorts: posts(articleOrigin.society) },
  { name: '圈子', list: ArticleResultsList, sorts: posts(articleOrigin.circle) },
  {
    name: '拼团',
    list: GroupFightResults,
    sorts: { 推荐: groupBuys(1), 即将拼成: groupBuys(1), 即将截团: groupBuys(0) },
  },
  { name: '摊位', list: StallResults, sorts: { 推荐: stalls, 最热: stalls, 最新: stalls, 开摊中: openStalls } },
  { name: '用户', list: UserResultsList, sorts: { 全部: (keywords: string) => ({ keywords }) } },
]

export type Area = (typeof areas)[number]
