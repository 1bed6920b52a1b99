import { mayBeDone } from '@/api/reasonText'
import type { ApiResponse } from '@/api/request'
import { toast } from '@/platform/messages'
import { openPage, usePage, type PagePath } from '@/platform/page'
import type { Id } from '@/utils/sameId'

/** Copies a shop. Without an answer the copy may lie among the drafts: they open, before anybody makes another one. */
export function useShopCopy(copy: (id: Id) => Promise<ApiResponse<Id>>, draftBox: PagePath) {
  const { isOnTop } = usePage()
  return (id: Id) =>
    copy(id).catch(async (reason) => {
      if (!mayBeDone(reason)) throw reason
      toast('网络异常，请先确认是否已复制')
      if (isOnTop()) await openPage(draftBox)
      // What to do has been said: "try again" would be wrong.
      throw new Error('Copied, perhaps')
    })
}
