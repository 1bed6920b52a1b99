import type { ChatFriend } from '@/api/chatFriend'
import { pageAddress, type PagePath } from '@/platform/page'
import type { NotificationKind } from './messageNotificationCount'

/** The page of a conversation. Whom it is with, and what isn't known of it yet, the page finds out. */
export function conversationAddress(row: Partial<ChatFriend>) {
  const { id, friendId, groupId, isAttention } = row
  if (groupId) return pageAddress('/pages/message/group-chat', { groupId, itemId: id })
  const followed = isAttention === undefined ? undefined : Number(isAttention)
  return pageAddress('/pages/message/chat', { userID: friendId, followed })
}

/** What others did with the user's posts, one list for each kind. */
export const noticeLists = {
  likeCollect: '/pages/message/LikeCollectNotice',
  follow: '/pages/message/FollowNotice',
  commentAt: '/pages/message/CommentAtNotice',
} satisfies Record<NotificationKind, PagePath>
