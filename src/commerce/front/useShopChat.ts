import { toastTimeout } from '@/api/reasonText'
import { useBusy } from '@/composables/useBusy'
import { toast } from '@/platform/messages'
import { openPage, usePage } from '@/platform/page'
import { getChatRow } from '@/utils/getChatRow'
import { conversationAddress } from '@/utils/messagePages'
import type { Id } from '@/utils/sameId'

interface Words {
  /** The shop has no group chat; it has one, but not with this user. */
  none: string
  notMine: string
}

/** Opens the group chat in which a shop's customers talk. */
export function useShopChat({ none, notMine }: Words) {
  const { isOnTop } = usePage()
  const { run } = useBusy()

  return (groupId: Id | null | undefined) =>
    run(async () => {
      if (!groupId) return toast(none)
      const answer = await getChatRow(groupId, true).catch(toastTimeout)
      if (!answer || !isOnTop()) return
      const row = answer.data
      if (!row) return toast(notMine)
      await openPage(conversationAddress({ ...row, groupId: row.friendId }))
    })
}
