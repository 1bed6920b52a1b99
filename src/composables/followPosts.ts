import type { ArticleRow } from '@/api/article'
import { quietly } from '@/api/quietly'
import { onAppEvent } from '@/platform/events'
import type { usePagedList } from './usePagedList'

/** A list of posts follows what is done to them anywhere in the app. */
export function followPosts({ loaded, renew, change, remove }: ReturnType<typeof usePagedList<ArticleRow>>) {
  onAppEvent('updateArticleLike', ({ id, ...like }) => change(id, like))
  onAppEvent('article-saved', (post) => post && change(post.id, post))
  onAppEvent('article-deleted', remove)
  onAppEvent('block-changed', () => void (loaded.value && quietly(renew)))
}
