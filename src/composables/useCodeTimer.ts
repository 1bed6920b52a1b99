import { onScopeDispose, ref } from 'vue'
import { useBusy } from './useBusy'

/**
 * The button that has a code sent by SMS: one request at a time, and after an accepted one a countdown
 * until the next may be asked for. The countdown follows the clock, so it is right after a pause in the background.
 */
export function useCodeTimer(seconds: number, send: () => Promise<unknown>) {
  const left = ref(0)
  const { busy, run } = useBusy()
  let timer: ReturnType<typeof setInterval> | undefined

  function count(until: number) {
    left.value = Math.max(0, Math.ceil((until - Date.now()) / 1000))
    if (!left.value) clearInterval(timer)
  }

  /** True when the server has accepted. */
  const ask = async () =>
    left.value
      ? false
      : run(async () => {
          try {
            if ((await send()) === false) return false
          } catch {
            // Told by the request layer; the button stays ready.
            return false
          }
          const until = Date.now() + seconds * 1000
          clearInterval(timer)
          timer = setInterval(count, 1000, until)
          count(until)
          return true
        })

  onScopeDispose(() => clearInterval(timer))

  return { left, busy, ask }
}
