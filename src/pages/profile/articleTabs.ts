import { getUserArticle, getUserInteractionArticle } from '@/api/userPersonal'
import type { PageQuery } from '@/api/paging'

/** The signed-in user's own posts, and those they liked or collected. */
export const articleTabs = [
  { title: '动态', load: (query: PageQuery, kind: number) => getUserArticle(query, 0, kind) },
  { title: '喜欢', load: (query: PageQuery, kind: number) => getUserInteractionArticle(query, 0, kind), liked: true },
  { title: '收藏', load: (query: PageQuery, kind: number) => getUserInteractionArticle(query, 2, kind) },
]

export type ArticleTab = (typeof articleTabs)[number]

/** Where the posts belong; the place in the list is the server's code. */
export const articleKinds = ['普通动态', '社团动态', '圈子动态']
