import { toastReason } from '@/api/reasonText'
import type { OtherUser } from '@/api/user'
import { blacklistUser, cancelBlacklist } from '@/api/userOperate'
import { emitAppEvent } from '@/platform/events'
import { confirmDialog, toast } from '@/platform/messages'
import { sendAgain } from '@/utils/sendOnce'
import { useBusy } from './useBusy'

/** Puts people on the blacklist and takes them off it, one at a time. */
export function useBlock() {
  const { busy, run } = useBusy()

  /** Asks first. Answers whether the user is blocked now; nothing when all stays as it was. */
  async function toggleBlock({ id, name, operateBlack }: Pick<OtherUser, 'id' | 'name' | 'operateBlack'>) {
    if (busy.value) return undefined
    const question = `确定将${name || '此用户'}${operateBlack ? '移出黑名单' : '拉黑'}吗？`
    if (!(await confirmDialog(question))) return undefined
    return run(async () => {
      try {
        await sendAgain(() => (operateBlack ? cancelBlacklist(id) : blacklistUser(id)))
        // Nobody follows whom they have blocked.
        if (!operateBlack) emitAppEvent('follow-changed', { userId: id, isFollowed: false })
        emitAppEvent('block-changed')
        toast('操作成功')
        return !operateBlack
      } catch (reason) {
        console.warn('The blacklist stays as it was', reason)
        toastReason(reason)
        return undefined
      }
    })
  }

  return { toggleBlock, isBlocking: busy }
}
