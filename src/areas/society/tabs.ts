import type { ArticleQuery } from '@/api/article'
import { articleOrigin } from '@/utils/codes'
import type { Id } from '@/utils/sameId'

/** What differs between the tabs on the home of a society and of a circle. */
export interface PlaceTabsSettings {
  originType: 1 | 2
  /** The tabs with posts, each with its filter. */
  postsOf: (originId: Id) => Record<string, Partial<ArticleQuery>>
  /** What else everybody finds there. */
  others: readonly string[]
  /** Only for those who run it. */
  management: string
}

export const societyTabs: PlaceTabsSettings = {
  originType: articleOrigin.society,
  postsOf: (originId) => ({
    // Those of all societies.
    热门: {},
    社团动态: { originId },
    精华: { originId, isQuantity: 1 },
  }),
  others: ['活动'],
  management: '社团管理',
}

const newestFirst = 0

export const circleTabs: PlaceTabsSettings = {
  originType: articleOrigin.circle,
  postsOf: (originId) => ({
    热门: { originId },
    最新: { originId, orderType: newestFirst },
  }),
  others: [],
  management: '圈子管理',
}
