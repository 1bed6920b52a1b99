import { shallowRef } from 'vue'
import { toastTimeout } from '@/api/reasonText'
import type { ApiResponse } from '@/api/request'
import type { CodeGroup } from './GroupPaymentQRCodePopup.vue'

/** Of one shop; the title says which. */
export interface PayeeCodes {
  title?: string
  payTypeOne?: string | null
  payTypeTwo?: string | null
}

/** Sellers' own codes, of one shop or some: asked for once, and again while there are none. */
export function useCollectionCodes<Shops>(
  ask: (shops: Shops) => Promise<ApiResponse<PayeeCodes | PayeeCodes[] | null>>,
) {
  const groups = shallowRef<CodeGroup[]>([])
  let asking: ReturnType<typeof ask> | undefined

  /** Answers whether they are known: of a seller whose codes didn't arrive nobody may say that they have none. */
  async function load(shops: Shops) {
    if (groups.value.some(({ urls }) => urls.length)) return true
    asking ??= ask(shops)
    const answer = await asking.catch(toastTimeout)
    asking = undefined
    groups.value = [answer?.data ?? []].flat().map(({ title, payTypeOne, payTypeTwo }) => ({
      title,
      urls: [payTypeOne, payTypeTwo].flatMap((code) => code || []),
    }))
    return Boolean(answer)
  }

  return { groups, load }
}
