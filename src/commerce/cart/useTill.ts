import { toastTimeout } from '@/api/reasonText'
import { useBusy } from '@/composables/useBusy'
import { emitAppEvent } from '@/platform/events'
import { openPage, usePage, type PagePath } from '@/platform/page'
import type { Id } from '@/utils/sameId'

/** Where the cart of one kind of shop goes. */
export interface Till {
  page: PagePath
  /** Answers what that page shows; nothing when the shop refuses. */
  confirm: (shopId: Id, lineIds: Id[]) => Promise<unknown>
}

/**
 * From a cart to the page where it is confirmed, one way at a time. What is ordered is what the server has: it must first
 * have heard of every quantity that shows.
 */
export function useTill(flush: () => Promise<boolean>) {
  const { isOnTop } = usePage()
  const { busy, run } = useBusy()

  /** `confirm` answers what the page shows; nothing when the shop refuses. */
  const go = (page: PagePath, confirm: () => Promise<unknown>) =>
    run(async () => {
      if (!(await flush())) return
      const data = await confirm().catch((reason) => {
        toastTimeout(reason)
        emitAppEvent('cart-outdated')
      })
      if (data && isOnTop()) {
        await openPage(page, { data: JSON.stringify(data) }, { animation: 'zoom-out', duration: 260 })
      }
    })

  return { busy, go }
}
