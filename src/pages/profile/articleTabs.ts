import type { ArticleRow } from '@/api/article'
import type { PageQuery } from '@/api/paging'
import type { ApiResponse } from '@/api/request'
import { getUserArticle, getUserArticleByUserId, getUserInteractionArticle } from '@/api/userPersonal'
import type { Id } from '@/utils/sameId'

export interface ArticleTab {
  title: string
  load: (query: PageQuery, kind: number) => Promise<ApiResponse<ArticleRow[]>>
  /** Holds the posts that the user likes: without the like they go. */
  liked?: boolean
  /** Its lists stay as they are when one comes back to them; otherwise they load again. */
  keeps?: boolean
  /** What is said when a post is liked, and when no longer. */
  likeWords?: readonly [string, string]
}

/** The signed-in user's own posts, and those they liked or collected. */
export const articleTabs: ArticleTab[] = [
  { title: '动态', load: (query, kind) => getUserArticle(query, 0, kind) },
  { title: '喜欢', load: (query, kind) => getUserInteractionArticle(query, 0, kind), liked: true },
  { title: '收藏', load: (query, kind) => getUserInteractionArticle(query, 2, kind) },
]

/** What somebody else posted. */
export const articleTabsOf = (id: Id): ArticleTab[] => [
  {
    title: '动态',
    load: (query, kind) => getUserArticleByUserId({ ...query, id }, 0, kind),
    keeps: true,
    likeWords: ['点赞成功', '已取消'],
  },
]

/** Where the posts belong; the place in the list is the server's code. */
export const articleKinds = ['普通动态', '社团动态', '圈子动态']
