import { shallowRef } from 'vue'
import { selectPayTypePicGroupon } from '@/api/groupon'
import { toastTimeout } from '@/api/reasonText'
import type { CodeGroup } from '@/commerce/checkout/GroupPaymentQRCodePopup.vue'
import type { Id } from '@/utils/sameId'

/** The leaders' own codes of some group-buys: asked for once, and again while there are none. */
export function useCollectionCodes() {
  const groups = shallowRef<CodeGroup[]>([])
  let asking: ReturnType<typeof selectPayTypePicGroupon> | undefined

  /** Answers whether they are known: of a leader whose codes didn't arrive nobody may say that they have none. */
  async function load(ids: readonly Id[]) {
    if (groups.value.length) return true
    if (!ids.length) return false
    asking ??= selectPayTypePicGroupon([...ids])
    const answer = await asking.catch(toastTimeout)
    asking = undefined
    groups.value = (answer?.data ?? []).map(({ title, payTypeOne, payTypeTwo }) => ({
      title,
      urls: [payTypeOne, payTypeTwo].flatMap((code) => code || []),
    }))
    return Boolean(answer)
  }

  return { groups, load }
}
