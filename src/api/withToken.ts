import { currentSession } from '@/stores/session'
import { bindPhoneGate, phoneMissing } from './phoneGate'
import { keepsSession, loginOver, replaceToken, sentLogin, sessionReplaced } from './renewal'
import { request } from './request'

/**
 * Sends a file, or asks for one, with the user's access token; once more with a new one where it is refused. Rejects with
 * `loginOver` when there is none to be had.
 */
export async function withToken<Answer>(
  send: (token: string) => Promise<Answer>,
  isRefusal: (answer: Answer) => boolean,
): Promise<Answer> {
  const sent = sentLogin()
  const first = await send(sent.token)
  if (!isRefusal(first)) return first
  await replaceToken(sent, request).catch((reason) => {
    throw keepsSession(reason) ? reason : loginOver
  })
  const second = await send(sentLogin().token)
  if (!isRefusal(second)) return second
  if (sent.session !== currentSession()) throw sessionReplaced
  throw bindPhoneGate() ? phoneMissing : loginOver
}
