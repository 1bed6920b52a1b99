import { onScopeDispose } from 'vue'

/** Asks again some time after each answer of true; anything else and a failure end it until the next start. */
export function usePoll(ask: () => Promise<boolean>, interval = 3000) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let run = 0

  function stop() {
    run++
    clearTimeout(timer)
  }

  async function start() {
    stop()
    const started = run
    const goOn = await ask().catch(() => false)
    if (goOn && started === run) timer = setTimeout(start, interval)
  }

  onScopeDispose(stop)
  return { start, stop }
}
