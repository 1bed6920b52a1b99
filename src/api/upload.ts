import { config } from '@/config'
import { homePage } from '@/pages'
import { parseJson } from '@/platform/http'
import { toastInTurn } from '@/platform/messages'
import { getCurrentPagePath, openPage } from '@/platform/page'
import { upload, type Progress } from '@/platform/transfer'
import { currentSession, getAccessToken } from '@/stores/session'
import { withParams } from './queryString'
import { askToSignInAgain, handleExpiryOnce, signInAddress } from './expiredLogin'
import { sessionReplaced } from './renewal'
import type { ApiResponse } from './request'

interface UploadOptions {
  url: string
  /** Path of a local file. */
  filePath: string
  /** The field that carries the file. */
  name?: string
  formData?: Record<string, string>
  header?: Record<string, string>
  headers?: { isToken?: boolean }
  params?: Record<string, unknown>
  /** Ten seconds when nothing is said. */
  timeout?: number
  onProgress?: (progress: Progress) => void
}

const fileService = '/v1/system/file/upload'

/** Sends one local file. Tells the user of every failure itself, and rejects; never renews the login. */
export async function uploadFile<Data = string>(options: UploadOptions): Promise<ApiResponse<Data>> {
  const { filePath, name = 'file', formData, header, headers, params, timeout = 10000, onProgress } = options
  const path = withParams(options.url, params)
  const token = headers?.isToken !== false && getAccessToken()
  const session = currentSession()

  const { status, text } = await upload({
    url: config.baseUrl + (path === fileService ? `${fileService}/0` : path),
    path: filePath,
    name,
    fields: formData,
    headers: token ? { ...header, Authorization: `Bearer ${token}` } : header,
    timeout,
    onProgress,
  }).catch((error) => {
    toastInTurn('请求失败，请检查网络是否正常')
    throw error
  })

  const body = parseJson(text)
  const answer = (typeof body === 'object' && body ? body : {}) as Partial<ApiResponse<Data>>
  const code = Number(answer.code ?? status)
  if (code === 200 && answer.success === true) return answer as ApiResponse<Data>
  if (code === 401) {
    if (session !== currentSession()) throw sessionReplaced
    void handleExpiryOnce(offerSignIn)
    throw '请先登录后再进行操作'
  }
  if (code === 500) {
    toastInTurn('请求失败，请检查网络是否正常')
    throw '500'
  }
  const message = answer.message || '内容存在违规'
  toastInTurn(message)
  throw message
}

/** Pictures and videos: the answer's `data` is the address of the stored file. A picture gets a minute. */
export const uploadToFileService = (options: Omit<UploadOptions, 'url'>) =>
  uploadFile({ timeout: 60_000, ...options, url: fileService })

async function offerSignIn() {
  const address = getCurrentPagePath() || homePage
  const wanted = await askToSignInAgain('登录状态已过期，您可以继续留在该页面，或者重新登录?')
  if (wanted) await openPage(signInAddress(address))
}
