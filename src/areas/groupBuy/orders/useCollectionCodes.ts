import { shallowRef } from 'vue'
import { selectPayTypePicGroupon } from '@/api/groupon'
import type { CodeGroup } from '@/commerce/checkout/GroupPaymentQRCodePopup.vue'
import type { Id } from '@/utils/sameId'

/** The leaders' own codes of some group-buys: asked for once, and again while there are none. */
export function useCollectionCodes() {
  const groups = shallowRef<CodeGroup[]>([])
  let isAsking = false

  async function load(ids: readonly Id[]) {
    if (groups.value.length || isAsking || !ids.length) return
    isAsking = true
    const answer = await selectPayTypePicGroupon([...ids]).catch(() => undefined)
    isAsking = false
    groups.value = (answer?.data ?? []).map(({ title, payTypeOne, payTypeTwo }) => ({
      title,
      urls: [payTypeOne, payTypeTwo].flatMap((code) => code || []),
    }))
  }

  return { groups, load }
}
