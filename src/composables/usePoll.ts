import { onScopeDispose } from 'vue'
import { isOutage, toastTimeout } from '@/api/reasonText'

const longestPause = 10000

interface PollOptions {
  interval?: number
  /** Goes on when the line or the server fails, with longer pauses. The user hears of it once: `ask` hands `quiet` on. */
  outlastsOutages?: boolean
}

interface PollTurn {
  quiet: boolean
  /** False once the poll has been started anew: a late answer doesn't know what the user has done since. */
  isLatest: () => boolean
}

/** Asks again some time after each answer of true; anything else and a failure end it until the next start. */
export function usePoll(
  ask: (turn: PollTurn) => Promise<boolean>,
  { interval = 3000, outlastsOutages = false }: PollOptions = {},
) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let run = 0

  function stop() {
    run++
    clearTimeout(timer)
  }

  /** Answers whether the first answer came. */
  function start() {
    stop()
    return turn(run, 0)
  }

  async function turn(started: number, failures: number): Promise<boolean> {
    try {
      if (!(await ask({ quiet: failures > 0, isLatest: () => started === run }))) return false
      failures = 0
    } catch (reason) {
      if (!outlastsOutages || !isOutage(reason) || started !== run) return false
      if (!failures) toastTimeout(reason, '网络不稳定，正在重试')
      failures++
    }
    if (started === run) timer = setTimeout(turn, Math.min(interval * (failures || 1), longestPause), started, failures)
    return !failures
  }

  onScopeDispose(stop)
  return { start, stop }
}
