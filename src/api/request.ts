import { config } from '@/config'
import { http, transportCodes, TransportError } from '@/platform/http'
import { toastInTurn } from '@/platform/messages'
import { currentSession, getAccessToken, type UserInfo } from '@/stores/session'
import { useUserStore } from '@/stores/user'
import { readCodes } from './codes'
import { handleSessionExpired, isOnOwnPage } from './expiredLogin'
import { bindPhoneGate, lacksPhone, phoneMissing } from './phoneGate'
import { withParams } from './queryString'
import { isQuiet } from './quietly'
import { isOutage } from './reasonText'
import { keepsSession, loginOver, replaceToken, sentLogin, sessionReplaced } from './renewal'
import { timeLimit } from './timeLimit'

/** The envelope of every answer. */
export interface ApiResponse<Data = unknown> {
  code: number | string
  success: boolean
  message: string
  data: Data
  /** Rows of all pages, in paged lists. */
  total?: number
}

export interface RequestOptions {
  url: string
  method?: string
  data?: unknown
  params?: Record<string, unknown>
  headers?: Record<string, unknown>
  header?: Record<string, unknown>
  timeout?: number
  /** Set by the client itself on the one repeat of a refused call: it is as quiet as the first. */
  _retry?: { quiet: boolean }
}

/** The one road to the backend. Says transport and server failures itself; callers only stop their spinners. */
export async function request<Data = unknown>(options: RequestOptions): Promise<ApiResponse<Data>> {
  const quiet = options._retry?.quiet ?? isQuiet()
  const { isToken, skipRefreshToken, ...headers } = { ...options.headers, ...options.header }
  const sent = sentLogin()
  if (sent.token && isToken !== false) headers.Authorization = `Bearer ${sent.token}`

  // The server would refuse a guest there, in red on the browser's console.
  if (!sent.token && isToken !== false && isOnOwnPage()) return handleRefusal(options, { ...sent, quiet }, false)

  const { status, body } = await http({
    method: (options.method ?? 'GET').toUpperCase(),
    url: config.baseUrl + withParams(options.url, options.params),
    headers: headers as Record<string, string>,
    body: options.data,
    timeout: options.timeout ?? 10000,
  }).catch((error: TransportError) => fail(error, quiet))

  if (isRefusal(status)) return handleRefusal(options, { ...sent, quiet }, skipRefreshToken === true)
  if (status === 500) return fail('500', quiet)
  if (status !== 200) return fail(status, quiet)

  // A hotel's sign-in page or a proxy may answer 200 with something that is no envelope.
  const answer = (typeof body === 'object' && body ? body : {}) as Partial<ApiResponse<Data>>
  if (isRefusal(Number(answer.code))) return handleRefusal(options, { ...sent, quiet }, skipRefreshToken === true)
  if (answer.success !== true) return fail(answer.message || '请求失败', quiet)
  readCodes(answer.data)
  return answer as ApiResponse<Data>
}

const transportTexts: Record<number, string> = {
  [transportCodes.badAddress]: '地址不合法',
  [transportCodes.interrupted]: '网络中断',
  [transportCodes.systemFailure]: '系统异常',
}

const isRefusal = (code: number) => code === 401 || code === 403

/** The user's words for it. A time-out is told by the page. */
function textFor(reason: unknown) {
  if (reason instanceof TransportError) return transportTexts[reason.errCode]
  if (reason === '500') return '服务器内部错误'
  return typeof reason === 'number' ? '数据异常' : String(reason)
}

function fail(reason: unknown, quiet: boolean): never {
  const text = !quiet && textFor(reason)
  if (text) toastInTurn(text)
  throw reason
}

async function handleRefusal<Data>(
  options: RequestOptions,
  sent: ReturnType<typeof sentLogin> & { quiet: boolean },
  isRenewal: boolean,
): Promise<ApiResponse<Data>> {
  if (sent.session !== currentSession()) throw sessionReplaced
  // The calls that wait for the renewal end the session; it would end twice if the renewal did so too.
  if (isRenewal) throw loginOver
  if (options._retry) {
    // The token is new: for a user without a phone number it is the number that is missing.
    await knowUser()
    if (bindPhoneGate() || lacksPhone()) throw phoneMissing
    handleSessionExpired()
    throw loginOver
  }
  try {
    // A refusal may arrive after others have had the token renewed: then the new one only needs to be used.
    if (!getAccessToken() || getAccessToken() === sent.token) await replaceToken(sent, request)
  } catch (reason) {
    // Several calls wait for one renewal, which is quiet itself: each tells its own user.
    if (isOutage(reason)) return fail(reason, sent.quiet)
    if (!keepsSession(reason)) handleSessionExpired()
    throw reason || loginOver
  }
  return request<Data>({ ...options, _retry: { quiet: sent.quiet } })
}

/** Right after a sign-in the user's record may still be on its way. */
async function knowUser() {
  const token = getAccessToken()
  if (!token || useUserStore().getUserInfo()) return
  const { data } = await request<UserInfo | undefined>({
    url: '/v1/system/user/getUserInfo',
    method: 'POST',
    headers: { skipRefreshToken: true },
    timeout: timeLimit,
  }).catch(() => ({ data: undefined }))
  if (data && getAccessToken() === token) useUserStore().setUserInfo(data)
}
