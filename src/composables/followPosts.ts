import type { ArticleRow } from '@/api/article'
import { onAppEvent } from '@/platform/events'
import type { usePagedList } from './usePagedList'

/** A list of posts follows what is done to them anywhere in the app. */
export function followPosts({ change, remove }: ReturnType<typeof usePagedList<ArticleRow>>) {
  onAppEvent('updateArticleLike', ({ id, ...like }) => change(id, like))
  onAppEvent('article-saved', (post) => post && change(post.id, post))
  onAppEvent('article-deleted', remove)
}
