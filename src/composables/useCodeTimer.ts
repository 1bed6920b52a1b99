import { computed, onScopeDispose, reactive, ref } from 'vue'
import { isOutage, toastTimeout } from '@/api/reasonText'
import { toast } from '@/platform/messages'
import { useBusy } from './useBusy'

interface CodeTimerOptions {
  seconds?: number
  sentText?: string
  /** What keeps the code from being sent, to be told to the user. */
  mistake?: () => string
  /** The phone number that is typed by now: each gets a countdown of its own, so that a slip costs nobody minutes. */
  number?: () => string
}

/**
 * The button that has a code sent by SMS: one request at a time, and after an accepted one a countdown
 * until the next may be asked for. It follows the clock, so it is right after a pause in the background.
 */
export function useCodeTimer(
  send: () => Promise<unknown>,
  { seconds = 60, sentText = '验证码已发送', mistake, number = () => '' }: CodeTimerOptions = {},
) {
  const now = ref(Date.now())
  const sentAt = reactive(new Map<string, number>())
  const left = computed(() => {
    const passed = now.value - (sentAt.get(number()) ?? -Infinity)
    // Before it was sent: the clock was put back, and nobody should wait that long for a code.
    return passed < 0 ? 0 : Math.max(0, Math.ceil(seconds - passed / 1000))
  })
  const { busy, run } = useBusy()
  let timer: ReturnType<typeof setInterval> | undefined

  function tick() {
    now.value = Date.now()
    if (Math.max(...sentAt.values()) + seconds * 1000 <= now.value) clearInterval(timer)
  }

  async function sendOnce() {
    const wrong = mistake?.()
    if (wrong) toast(wrong)
    if (wrong || left.value) return false
    const to = number()
    try {
      await send()
    } catch (reason) {
      console.warn('The code was not sent', reason)
      toastTimeout(reason)
      return false
    }
    if (sentText) toast(sentText)
    sentAt.set(to, Date.now())
    clearInterval(timer)
    timer = setInterval(tick, 1000)
    tick()
    return true
  }

  /** Sends the code back. Where the server wants another one, or may have spent it unheard, that can be had at once. */
  async function use<Answer>(proveIt: () => Promise<Answer>) {
    const to = number()
    try {
      return await proveIt()
    } catch (reason) {
      if (isOutage(reason) || /重新获取/.test(String(reason))) sentAt.delete(to)
      throw reason
    }
  }

  onScopeDispose(() => clearInterval(timer))

  return {
    left,
    busy,
    /** Resolves with true when the server has accepted. */
    ask: () => run(sendOnce),
    use,
  }
}
