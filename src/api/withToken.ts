import { watch } from 'vue'
import { appShown } from '@/platform/app'
import { currentSession } from '@/stores/session'
import { bindPhoneGate, phoneMissing } from './phoneGate'
import { keepsSession, loginOver, replaceToken, sentLogin, sessionReplaced } from './renewal'
import { request } from './request'
import { sendHeartbeat } from './signIn'

/** What is said of a file that didn't arrive, whatever the reason. */
export const notTransferred = '请求失败，请检查网络是否正常'

/** The small call that has found out, since the app was last hidden, whether the access token still lives. */
let tried: Promise<unknown> | undefined = Promise.resolve()
watch(appShown, () => (tried = undefined), { flush: 'sync' })

/**
 * Sends a file, or asks for one, with the user's access token; once more with a new one where it is refused. Rejects with
 * `loginOver` when there is none to be had.
 */
export async function withToken<Answer>(
  send: (token: string) => Promise<Answer>,
  isRefusal: (answer: Answer) => boolean,
): Promise<Answer> {
  const asked = sentLogin()
  // Gallery and camera hide the app, often until its token has ended: a large file would go twice.
  if (asked.token) await (tried ??= sendHeartbeat().catch(() => undefined))
  const sent = sentLogin()
  // Signed out meanwhile: the file would go as nobody's, or as the next user's.
  if (sent.session !== asked.session) throw sessionReplaced
  const first = await send(sent.token)
  if (!isRefusal(first)) return first
  // Also where others have renewed the token meanwhile: a file takes long, and the newer one may have ended, too.
  await replaceToken(sent, request).catch((reason) => {
    throw keepsSession(reason) ? reason : loginOver
  })
  const second = await send(sentLogin().token)
  if (!isRefusal(second)) return second
  if (sent.session !== currentSession()) throw sessionReplaced
  // The login has just been renewed, so it isn't over.
  throw bindPhoneGate() ? phoneMissing : notTransferred
}
