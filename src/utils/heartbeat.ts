import { sendHeartbeat as beat } from '@/api/signIn'
import { appShown } from '@/platform/app'
import { emitAppEvent } from '@/platform/events'
import { getAccessToken } from '@/stores/session'

const period = 30000
let timer: ReturnType<typeof setInterval> | undefined

/** Tells the server that the user is online: at once and then every 30 s, while signed in and in the foreground. */
export function startHeartbeat() {
  if (!getAccessToken()) return stopHeartbeat()
  // A token renewal may settle in the background and announce a sign-in there.
  if (timer || !appShown.value) return
  timer = setInterval(sendHeartbeat, period)
  sendHeartbeat()
}

export function stopHeartbeat() {
  clearInterval(timer)
  timer = undefined
}

export function sendHeartbeat() {
  if (!getAccessToken()) return stopHeartbeat()
  beat().then(
    () => emitAppEvent('server-reached'),
    (error) => console.log('Heartbeat failed', error),
  )
}
