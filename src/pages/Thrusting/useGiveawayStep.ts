import { ref } from 'vue'
import type { ApiResponse } from '@/api/request'
import { useAskedAction } from '@/composables/useAskedAction'
import { rowsMoved } from '@/composables/useBusy'
import { toast } from '@/platform/messages'

interface GiveawayStep {
  question?: string
  danger?: boolean
  call: () => Promise<ApiResponse<unknown>>
  /** Brings what is shown up to it, also beneath another page. */
  follow: () => unknown
  done: string
}

/**
 * A step that others may have overtaken: somebody joined, or the prizes were drawn. After each failure the page reads
 * again how things stand, so that nobody tries in vain a second time.
 */
export function useGiveawayStep(readAgain: () => unknown) {
  const { act } = useAskedAction(rowsMoved)
  const sending = ref(false)

  /** Whether a request is still on its way; then the user has been told. */
  function isSending() {
    if (sending.value) toast('请不要重复点击')
    return sending.value
  }

  async function send({ call, follow }: GiveawayStep) {
    sending.value = true
    try {
      const answer = await call()
      follow()
      return answer
    } catch (reason) {
      void readAgain()
      throw reason
    } finally {
      sending.value = false
    }
  }

  const take = (step: GiveawayStep) => act({ ...step, call: () => send(step) })

  return { sending, isSending, take }
}
