import type { SystemMessageRecord } from '@/api/systemMessageRecord'
import { openPage } from '@/platform/page'

/** The post that a notice is about; some have none. */
export function openPost({ articleId: id }: SystemMessageRecord) {
  if (id) void openPage('/pages/article/article', { id })
}
