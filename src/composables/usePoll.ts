import { onScopeDispose, ref } from 'vue'
import { lacksPhone } from '@/api/phoneGate'
import { quietly } from '@/api/quietly'
import { reasonText, toastTimeout } from '@/api/reasonText'
import { getAccessToken } from '@/stores/session'

const longestPause = 10_000
const unsteady = '网络不稳定，正在重试'

/**
 * Asks again some time after each answer of true; any other ends it until the next start. After a failure it goes on,
 * with longer pauses, as long as somebody is signed in: the next one may come through. The user hears of the first one,
 * and `failure` says why nothing comes.
 */
export function usePoll(
  /** `isLatest`: false once the poll has been started anew. A late answer doesn't know what the user has done since. */
  ask: (isLatest: () => boolean) => Promise<boolean>,
  interval = 3000,
) {
  const failure = ref('')
  let timer: ReturnType<typeof setTimeout> | undefined
  let run = 0

  function stop() {
    run++
    clearTimeout(timer)
  }

  const pauseAfter = (failures: number) => Math.max(interval, Math.min(interval * failures, longestPause))

  /** Answers whether the first answer came. */
  function start() {
    stop()
    return turn(run, 0)
  }

  async function turn(started: number, failures: number): Promise<boolean> {
    const isLatest = () => started === run
    try {
      const goesOn = await (failures ? quietly(() => ask(isLatest)) : ask(isLatest))
      if (isLatest()) failure.value = ''
      if (!goesOn) return false
      failures = 0
    } catch (reason) {
      if (!isLatest()) return false
      failure.value = reasonText(reason, unsteady) || unsteady
      if (!getAccessToken() || lacksPhone()) return false
      if (!failures) toastTimeout(reason, unsteady)
      failures++
    }
    if (isLatest()) timer = setTimeout(turn, pauseAfter(failures), started, failures)
    return !failures
  }

  onScopeDispose(stop)
  return { start, stop, failure }
}
