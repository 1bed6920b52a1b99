import {
  currentSession,
  getAccessToken,
  getRefreshToken,
  readRefreshTokenOfOtherTab,
  setAccessToken,
  setRefreshToken,
} from '@/stores/session'
import { bindPhoneGate, hasDeclined, phoneMissing } from './phoneGate'
import { quietly } from './quietly'
import { isOutage, RenewalError } from './reasonText'
import type { request } from './request'
import { timeLimit as timeout } from './timeLimit'

export const sessionReplaced = '登录状态已改变，请重试'
export const loginOver = '登录已过期'

/**
 * Without an answer nobody refused the login: it stays, and so does the page the user is writing on.
 * The same when the user signed out or changed the account while the renewal ran.
 */
export const keepsSession = (reason: unknown) =>
  isOutage(reason) || reason === sessionReplaced || reason === phoneMissing

/** What a call goes out with. */
export const sentLogin = () => ({ token: getAccessToken(), session: currentSession() })

/** After a refusal: once this has come, another access token is there than was sent. */
export async function replaceToken(sent: ReturnType<typeof sentLogin>, send: typeof request) {
  // Somebody else may be signed in by now: the call must neither go out in their name nor end their login.
  if (sent.session !== currentSession()) throw sessionReplaced
  await renewLogin(send).catch((reason) => {
    // Nobody without a phone number is signed out before they were asked for one.
    throw !keepsSession(reason) && !hasDeclined() && bindPhoneGate() ? phoneMissing : reason
  })
}

let renewal: Promise<unknown> | undefined

/** One renewal at a time; every refused call waits for the same one. */
export function renewLogin(send: typeof request) {
  renewal ??= renewTokens(send).finally(() => (renewal = undefined))
  return renewal
}

async function renewTokens(send: typeof request) {
  const sent = getRefreshToken()
  if (!sent) throw new RenewalError('本地没有 refreshToken')
  const { data } = await askForTokens(send, sent).catch(async (reason) => {
    const other = keepsSession(reason) ? undefined : await readRefreshTokenOfOtherTab()
    if (!other) throw reason
    return askForTokens(send, other)
  })
  if (getRefreshToken() !== sent) throw sessionReplaced
  const tokens = typeof data === 'string' ? { accessToken: data } : data
  if (!tokens?.accessToken) throw new RenewalError('刷新 token 接口没有返回新的 accessToken')
  setAccessToken(tokens.accessToken)
  if ('refreshToken' in tokens && tokens.refreshToken) setRefreshToken(tokens.refreshToken)
}

const askForTokens = (send: typeof request, refreshToken: string) =>
  quietly(() =>
    send<string | { accessToken?: string; refreshToken?: string } | null>({
      url: '/v1/system/user/refreshToken',
      method: 'POST',
      data: { refreshToken },
      headers: { isToken: false, skipRefreshToken: true },
      timeout,
    }),
  )
