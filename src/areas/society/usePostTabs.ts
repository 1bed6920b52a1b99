import { selectArticleByLike, type ArticleQuery, type ArticleRow } from '@/api/article'
import { followPosts } from '@/composables/followPosts'
import { usePagedList } from '@/composables/usePagedList'
import { onAppEvent } from '@/platform/events'

/** A tab of a place's home; one without posts reads its own lists. */
export interface PlaceTab {
  title: string
  list?: ReturnType<typeof usePagedList<ArticleRow>>
}

/** Posts in tabs, each with its filter. They follow what is written, liked and deleted meanwhile. */
export function usePostTabs(originType: number, filters: Record<string, Partial<ArticleQuery>>) {
  const tabs = Object.entries(filters).map(([title, filter]) => ({
    title,
    list: usePagedList<ArticleRow>({
      load: (page, size) => selectArticleByLike({ page, size, originType, ...filter }),
      emptyFirst: true,
    }),
  }))
  onAppEvent('article-saved', () => {
    for (const { list } of tabs) if (list.loaded.value) void list.renew()
  })
  // Only the current tab has a feed that does so.
  for (const { list } of tabs) followPosts(list)
  return tabs
}
