import { onScopeDispose, ref } from 'vue'
import { toastTimeout } from '@/api/reasonText'
import { toast } from '@/platform/messages'
import { useBusy } from './useBusy'

export interface CodeTimerOptions {
  seconds?: number
  sentText?: string
  /** What keeps the code from being sent, to be told to the user. */
  mistake?: () => string
}

/**
 * The button that has a code sent by SMS: one request at a time, and after an accepted one a countdown
 * until the next may be asked for. It follows the clock, so it is right after a pause in the background.
 */
export function useCodeTimer(
  send: () => Promise<unknown>,
  { seconds = 60, sentText = '验证码已发送', mistake }: CodeTimerOptions = {},
) {
  const left = ref(0)
  const { busy, run } = useBusy()
  let timer: ReturnType<typeof setInterval> | undefined

  function count(until: number) {
    const rest = Math.ceil((until - Date.now()) / 1000)
    // More than the whole time left: the clock was put back, and nobody should wait that long for a code.
    left.value = rest > seconds ? 0 : Math.max(0, rest)
    if (!left.value) clearInterval(timer)
  }

  async function sendOnce() {
    const wrong = mistake?.()
    if (wrong) toast(wrong)
    if (wrong || left.value) return false
    try {
      await send()
    } catch (reason) {
      console.warn('The code was not sent', reason)
      toastTimeout(reason)
      return false
    }
    if (sentText) toast(sentText)
    const until = Date.now() + seconds * 1000
    timer = setInterval(count, 1000, until)
    count(until)
    return true
  }

  onScopeDispose(() => clearInterval(timer))

  /** `ask` resolves with true when the server has accepted. */
  return { left, busy, ask: () => run(sendOnce) }
}
