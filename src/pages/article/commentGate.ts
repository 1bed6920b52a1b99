import type { Article } from '@/api/article'
import { toast } from '@/platform/messages'
import { articleOrigin } from '@/utils/codes'

/** A circle's posts are for its members to comment on, unless they are muted. Tells whoever may not. */
export function mayComment({ originType, userRole, isMuted }: Pick<Article, 'originType' | 'userRole' | 'isMuted'>) {
  if (originType !== articleOrigin.circle || (['0', '1', '2'].includes(String(userRole)) && !isMuted)) return true
  toast('无法在当前圈子内评论')
  return false
}
