import { getRefreshToken, readRefreshTokenOfOtherTab, setAccessToken, setRefreshToken } from '@/stores/session'
import { quietly } from './quietly'
import { isOutage, RenewalError } from './reasonText'
import type { request } from './request'

export const sessionReplaced = '登录状态已改变，请重试'

/**
 * Without an answer nobody refused the login: it stays, and so does the page the user is writing on.
 * The same when the user signed out or changed the account while the renewal ran.
 */
export const keepsSession = (reason: unknown) => isOutage(reason) || reason === sessionReplaced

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
    }),
  )
