import type { Article } from '@/api/article'
import { toast } from '@/platform/messages'
import { articleOrigin, memberRole } from '@/utils/codes'

/** A circle's posts are for its members to comment on, unless they are muted. Tells whoever may not. */
export function mayComment({ originType, userRole, isMuted }: Pick<Article, 'originType' | 'userRole' | 'isMuted'>) {
  const isMember = Object.values<unknown>(memberRole).includes(userRole)
  if (originType !== articleOrigin.circle || (isMember && !isMuted)) return true
  toast('无法在当前圈子内评论')
  return false
}
