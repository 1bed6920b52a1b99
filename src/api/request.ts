import { config } from '@/config'
import { homePage, oneTapSignInPage, phoneSignInPage } from '@/pagePaths'
import { http, transportCodes, TransportError } from '@/platform/http'
import { askDialog, confirmDialog, toast } from '@/platform/messages'
import { getCurrentPagePath, openPage, pageAddress, pagePath, replacePage } from '@/platform/page'
import {
  currentSession,
  getAccessToken,
  getRefreshToken,
  readRefreshTokenOfOtherTab,
  setAccessToken,
  setRefreshToken,
  type UserInfo,
} from '@/stores/session'
import { useUserStore } from '@/stores/user'
import { withParams } from './queryString'
import { RenewalError } from './reasonText'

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
  /** Set by the client itself on the one repeat of a refused call. */
  _retry?: boolean
}

const bindPhonePage = '/pages/Setting/BindPhone'

/** Pages that make no sense signed out: an expired login leads to the sign-in page at once. */
const loginRequiredPages = [
  '/pages/message/index',
  '/pages/profile/index',
  '/pages/ShoppingCart/index',
  '/pages/group/GroupTypeSelection',
  '/pages/release/release',
  '/pages/circle/PublishArticle',
  '/pages/CreateStall/index',
  '/pages/StallCenter/index',
]

/** The one road to the backend. Says transport and server failures itself; callers only stop their spinners. */
export async function request<Data = unknown>(options: RequestOptions): Promise<ApiResponse<Data>> {
  const { isToken, skipRefreshToken, ...headers } = { ...options.headers, ...options.header }
  const token = getAccessToken()
  const session = currentSession()
  if (token && isToken !== false) headers.Authorization = `Bearer ${token}`

  const { status, body } = await http({
    method: (options.method ?? 'GET').toUpperCase(),
    url: config.baseUrl + withParams(options.url, options.params),
    headers: headers as Record<string, string>,
    body: options.data,
    timeout: options.timeout ?? 10000,
  }).catch((error: TransportError) => {
    const text = transportTexts[error.errCode]
    if (text) toast(text)
    throw error
  })

  if (isRefusal(status)) return handleRefusal(options, { token, session }, skipRefreshToken === true)
  if (status === 500) return fail('服务器内部错误', '500')
  if (status !== 200) return fail('数据异常', status)

  // A hotel's sign-in page or a proxy may answer 200 with something that is no envelope.
  const answer = (typeof body === 'object' && body ? body : {}) as Partial<ApiResponse<Data>>
  if (isRefusal(Number(answer.code))) return handleRefusal(options, { token, session }, skipRefreshToken === true)
  if (answer.success === true) return answer as ApiResponse<Data>
  const message = answer.message || '请求失败'
  return fail(message, message)
}

const transportTexts: Record<number, string> = {
  [transportCodes.badAddress]: '地址不合法',
  [transportCodes.interrupted]: '网络中断',
  [transportCodes.systemFailure]: '系统异常',
}

const isRefusal = (code: number) => code === 401 || code === 403

function fail(text: string, reason: unknown): never {
  toast(text)
  throw reason
}

async function handleRefusal<Data>(
  options: RequestOptions,
  sent: { token: string; session: number },
  isRenewal: boolean,
): Promise<ApiResponse<Data>> {
  // Somebody else may be signed in by now: the call must neither go out in their name nor end their login.
  if (sent.session !== currentSession()) throw sessionReplaced
  if (bindPhoneGate()) throw '请先绑定手机号'
  // The calls that wait for the renewal end the session; it would end twice if the renewal did so too.
  if (isRenewal) throw '登录已过期'
  if (options._retry) {
    // The token is new: for a user without a phone number it is the number that is missing.
    await knowUser()
    if (bindPhoneGate() || lacksPhone()) throw '请先绑定手机号'
    handleSessionExpired()
    throw '登录已过期'
  }
  try {
    // A refusal may arrive after others have had the token renewed: then the new one only needs to be used.
    const isRenewed = getAccessToken() && getAccessToken() !== sent.token
    if (!isRenewed) await refreshAccessToken()
  } catch (reason) {
    if (!keepsSession(reason)) handleSessionExpired()
    throw reason || '登录已过期'
  }
  return request<Data>({ ...options, _retry: true })
}

export const sessionReplaced = '登录状态已改变，请重试'

/**
 * Without an answer nobody refused the login: it stays, and so does the page the user is writing on.
 * The same when the user signed out or changed the account while the renewal ran.
 */
const keepsSession = (reason: unknown) =>
  reason instanceof TransportError ||
  reason === sessionReplaced ||
  reason === '500' ||
  (typeof reason === 'number' && reason >= 500)

/** Right after a sign-in the user's record may still be on its way. */
async function knowUser() {
  const token = getAccessToken()
  if (!token || useUserStore().getUserInfo()) return
  const { data } = await request<UserInfo | undefined>({
    url: '/v1/system/user/getUserInfo',
    method: 'POST',
    headers: { skipRefreshToken: true },
  }).catch(() => ({ data: undefined }))
  if (data && getAccessToken() === token) useUserStore().setUserInfo(data)
}

function lacksPhone() {
  const user = getAccessToken() && useUserStore().getUserInfo()
  return Boolean(user && !user.phone)
}

let bindPhoneAsked = false

/** A user without a phone number is asked to bind one instead of being signed out. */
function bindPhoneGate() {
  if (!lacksPhone()) return false
  const page = pagePath(getCurrentPagePath())
  if ([bindPhonePage, oneTapSignInPage, phoneSignInPage, '/pages/login/SetPassword'].includes(page)) return false
  if (!bindPhoneAsked) void askToBindPhone()
  return true
}

async function askToBindPhone() {
  bindPhoneAsked = true
  const { confirm } = await askDialog({
    title: '绑定手机号',
    text: '当前账号还未绑定手机号，请先完成手机号绑定',
    confirmText: '去绑定',
  })
  bindPhoneAsked = false
  if (confirm) await openPage(bindPhonePage)
}

let renewal: Promise<unknown> | undefined

/** One renewal at a time; every refused call waits for the same one. */
function refreshAccessToken() {
  renewal ??= renewTokens().finally(() => (renewal = undefined))
  return renewal
}

async function renewTokens() {
  const sent = getRefreshToken()
  if (!sent) throw new RenewalError('本地没有 refreshToken')
  const { data } = await askForTokens(sent).catch(async (reason) => {
    const other = keepsSession(reason) ? undefined : await readRefreshTokenOfOtherTab()
    if (!other) throw reason
    return askForTokens(other)
  })
  if (getRefreshToken() !== sent) throw sessionReplaced
  const tokens = typeof data === 'string' ? { accessToken: data } : data
  if (!tokens?.accessToken) throw new RenewalError('刷新 token 接口没有返回新的 accessToken')
  setAccessToken(tokens.accessToken)
  if ('refreshToken' in tokens && tokens.refreshToken) setRefreshToken(tokens.refreshToken)
}

const askForTokens = (refreshToken: string) =>
  request<string | { accessToken?: string; refreshToken?: string } | null>({
    url: '/v1/system/user/refreshToken',
    method: 'POST',
    data: { refreshToken },
    headers: { isToken: false, skipRefreshToken: true },
  })

let expiryHandled = false

/** However many calls and uploads are refused, an expired login is handled once. */
export async function handleExpiryOnce(handle: () => Promise<unknown>) {
  if (expiryHandled) return
  expiryHandled = true
  await handle().finally(() => (expiryHandled = false))
}

function handleSessionExpired() {
  const address = getCurrentPagePath() || homePage
  if ([oneTapSignInPage, phoneSignInPage].some((page) => address.includes(page))) return
  void handleExpiryOnce(() => leaveExpiredSession(address))
}

async function leaveExpiredSession(address: string) {
  const toSignIn = () => replacePage(signInAddress(address))
  if (loginRequiredPages.some((page) => address.includes(page))) {
    useUserStore().logout()
    return toSignIn()
  }
  if (await askToSignInAgain('登录已过期，请重新登录后继续操作')) await toSignIn()
}

/** Signs out, whichever answer is given. */
export async function askToSignInAgain(question: string) {
  const session = currentSession()
  const confirmed = await confirmDialog(question)
  // A sign-out closes the question too; then somebody else may be signed in by now.
  if (session !== currentSession()) return false
  useUserStore().logout()
  return confirmed
}

/** The phone sign-in page, which leads back to the given address. */
export const signInAddress = (redirect: string) => pageAddress(phoneSignInPage, { redirect })
