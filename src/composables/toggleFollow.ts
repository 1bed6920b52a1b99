import { attentionUser, cancelAttentionUser } from '@/api/userOperate'
import { emitAppEvent } from '@/platform/events'
import { toast } from '@/platform/messages'
import type { Id } from '@/utils/sameId'
import { flip, isAwaited, type Control } from './flip'

const follow: Control = { name: 'follow', on: attentionUser, off: cancelAttentionUser }

export const awaitsFollow = (userId: Id | undefined) => isAwaited(follow, userId)

/** Answers whether the user is followed now; nothing when nothing changed. */
export async function toggleFollow(userId: Id | undefined, isFollowed: boolean | undefined, { quiet = false } = {}) {
  const now = await flip(follow, userId, isFollowed)
  if (now === undefined) return undefined
  emitAppEvent('follow-changed', { userId: userId!, isFollowed: now })
  if (!quiet) toast(now ? '关注成功' : '已取消关注')
  return now
}
