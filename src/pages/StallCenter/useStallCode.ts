import { computed, onScopeDispose, ref, shallowRef } from 'vue'
import { generateCodeBooth, getDynamicQrCodeBooth, type StallCode } from '@/api/booth'
import type { ApiResponse } from '@/api/request'
import { stallQrPayload } from '@/areas/stall/stallScan'
import { usePoll } from '@/composables/usePoll'
import { useSubmit } from '@/composables/useSubmit'
import { stallKind } from '@/utils/codes'
import type { Id } from '@/utils/sameId'

/** So long the server takes a dynamic code at least, from when it was asked for. */
const lifetime = 30_000

/** A stall's code and the time. That of a queue changes all the time: one that nobody could use isn't shown. */
export function useStallCode(id: Id | undefined, type: unknown) {
  const isDynamic = Number(type) === stallKind.queue
  const now = ref(Date.now())
  const clock = setInterval(() => (now.value = Date.now()), 1000)
  onScopeDispose(() => clearInterval(clock))

  const shown = shallowRef<{ text: string; question: number; askedAt: number }>()
  let questions = 0
  async function show(answer: Promise<ApiResponse<StallCode>>) {
    const question = ++questions
    const askedAt = Date.now()
    const text = stallQrPayload((await answer).data)
    // The answer to an earlier question may come later, with a code that is older.
    if (question > (shown.value?.question ?? 0)) shown.value = { text, question, askedAt }
  }

  /** The code of a table is asked for until it comes, that of a queue for ever. */
  const poll = usePoll(async () => {
    await show(isDynamic ? getDynamicQrCodeBooth(id!) : generateCodeBooth(id!))
    return isDynamic
  })
  const { busy, submit: refresh } = useSubmit(async () => {
    if (!id) return
    await show(generateCodeBooth(id))
    if (isDynamic) void poll.start()
  })
  if (id) void poll.start()

  const text = computed(() => {
    if (!shown.value) return ''
    // The phone's clock may be set back meanwhile.
    const isOld = isDynamic && Math.abs(now.value - shown.value.askedAt) >= lifetime
    return isOld ? '' : shown.value.text
  })
  return { text, failure: poll.failure, now, busy, refresh }
}
