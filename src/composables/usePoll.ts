import { onScopeDispose, ref, watch } from 'vue'
import { lacksPhone } from '@/api/phoneGate'
import { quietly } from '@/api/quietly'
import { reasonText, toastTimeout } from '@/api/reasonText'
import { TransportError, transportCodes } from '@/platform/http'
import { usePageShown } from '@/platform/page'
import { wait } from '@/platform/wait'
import { getAccessToken } from '@/stores/session'

const longestPause = 10_000
const unsteady = '网络不稳定，正在重试'

/** A lost answer isn't waited for as long as a slow one, ms: a queue moves on, and the code of a stall lives for half a minute. */
const patience = 10_000

async function silence() {
  await wait(patience)
  throw new TransportError(transportCodes.timeout, 'No answer yet')
}

/**
 * Asks again some time after each answer of true; any other ends it until the next start. After a failure it goes on,
 * with longer pauses, as long as somebody is signed in: the next one may come through. The user hears of the first one,
 * and `failure` says why nothing comes. An answer that is late still counts. While its page is covered or the phone rests
 * the poll waits, and then asks at once.
 */
export function usePoll(
  /** `isLatest`: false once a later question has been answered, or the poll started anew: the answer is older than what shows. */
  ask: (isLatest: () => boolean) => Promise<boolean>,
  interval = 3000,
) {
  const failure = ref('')
  let timer: ReturnType<typeof setTimeout> | undefined
  let isOn = false
  let run = 0
  let questions = 0
  let answered = 0
  let failures = 0
  /** For whoever has started it: whether an answer came. */
  let tell: (came: boolean) => void = () => {}

  function stop() {
    run++
    isOn = false
    clearTimeout(timer)
    tell(false)
  }

  /** True once an answer comes, however late; false if a question fails before that, or the poll ends. */
  function start() {
    stop()
    failures = 0
    isOn = true
    const came = new Promise<boolean>((resolve) => (tell = resolve))
    void turn()
    return came
  }

  const shown = usePageShown()
  // What was asked before the phone went to sleep may never be answered.
  watch(shown, (now) => {
    clearTimeout(timer)
    if (now && isOn) void turn()
  })

  async function turn() {
    const started = run
    const question = ++questions
    const isLatest = () => started === run && question > answered
    const isNewest = () => started === run && question === questions
    async function hear() {
      const goesOn = await (failures ? quietly(() => ask(isLatest)) : ask(isLatest))
      if (!isLatest()) return
      answered = question
      tell(true)
      failure.value = ''
      // Whoever has heard of a slow line hears no more of it.
      failures = Math.min(failures, 1)
      if (!goesOn) stop()
    }
    try {
      const heard = hear()
      heard.catch(() => started === run && tell(false))
      await Promise.race([heard, silence()])
      failures = 0
    } catch (reason) {
      if (!isNewest() || !shown.value) return
      failure.value = reasonText(reason, unsteady) || unsteady
      if (!getAccessToken() || lacksPhone()) return stop()
      if (!failures) toastTimeout(reason, unsteady)
      failures++
    }
    const pause = Math.max(interval, Math.min(interval * failures, longestPause))
    if (isNewest() && shown.value) timer = setTimeout(turn, pause)
  }

  onScopeDispose(stop)
  return { start, stop, failure }
}
