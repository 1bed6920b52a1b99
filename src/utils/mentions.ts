import type { ArticleMention } from '@/api/article'

/** A mention is a friend picked just now, or a user as the server lists them. */
export const mentionedUser = ({ friendId, userId }: ArticleMention) => (friendId ?? userId)!
export const mentionName = ({ remarkName, userName }: ArticleMention) => remarkName || userName || ''
