/*
 * Keeps the template chosen on the page apart from the one the server has, and brings the two
 * together on confirm. The first read fills in the choice, and confirm waits for it, because what
 * is saved decides whether to update, add or delete. A failed send makes the saved state unknown
 * again, so the next confirm reads before it sends.
 */
import { ref } from 'vue'
import {
  addGrouponOwnerPostageTemplate,
  deleteGrouponOwnerPostageTemplate,
  selectByUserIdGrouponOwnerPostageTemplate,
  updateGrouponOwnerPostageTemplate,
  type GrouponOwnerPostageTemplate,
} from '@/api/grouponOwnerPostageTemplate'
import { toastTimeout } from '@/api/reasonText'
import type { ApiResponse } from '@/api/request'
import { useAskedAction } from '@/composables/useAskedAction'
import { useBackSoon } from '@/composables/useBackSoon'
import { useBusy } from '@/composables/useBusy'
import { onPageRetry } from '@/platform/page'
import type { Id } from '@/utils/sameId'

const postageType = 3

/** Which template a leader's parcels go by; without one everything is sent free. */
export function useFreightChoice() {
  const chosen = ref<Id | null>()
  /** What the server has; undefined while that is not known. */
  let saved: GrouponOwnerPostageTemplate | null | undefined
  let hasTapped = false

  async function read() {
    const { data } = await selectByUserIdGrouponOwnerPostageTemplate()
    saved = data ?? null
    // An answer that arrives after a tap must not overwrite what the user has just chosen.
    if (!hasTapped) chosen.value = saved?.postageModel
  }
  const firstRead = read().catch(() => undefined)
  onPageRetry(() => saved === undefined && read().catch(() => undefined))

  const choose = (id: Id | null | undefined) => {
    hasTapped = true
    chosen.value = id
  }

  async function send() {
    const postageModel = chosen.value
    try {
      if (postageModel && saved)
        return await updateGrouponOwnerPostageTemplate({ id: saved.id, postageType, postageModel })
      if (postageModel) return await addGrouponOwnerPostageTemplate({ postageType, postageModel })
      // With nothing chosen and nothing saved there is nothing to send, so an empty answer stands
      // in for the server's.
      return saved ? await deleteGrouponOwnerPostageTemplate(saved.id) : ({} as ApiResponse)
    } catch (error) {
      // Another phone may have chosen, or the answer was lost.
      saved = undefined
      throw error
    }
  }

  const { act } = useAskedAction()
  const { busy, run } = useBusy()
  const backSoon = useBackSoon()

  const confirm = () =>
    run(async () => {
      await firstRead
      // Reached without a saved state if the first read or an earlier send failed. If this read
      // fails too, confirm stops, since it could not tell an update from an addition.
      if (saved === undefined) await read().catch(toastTimeout)
      if (saved === undefined) return
      await act({
        question: chosen.value ? '是否确定要使用该模板？' : '是否确定不使用模板,所有商品将默认包邮',
        call: send,
        done: '设置成功',
        then: () => backSoon(),
      })
    })

  return { chosen, choose, busy, confirm }
}
