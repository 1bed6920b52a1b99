import { config } from '@/config'
import { parseJson, transportCodes, TransportError } from '@/platform/http'
import { toastInTurn } from '@/platform/messages'
import { followTopPage } from '@/platform/page'
import { upload, type Progress } from '@/platform/transfer'
import { wait } from '@/platform/wait'
import { withParams } from './queryString'
import { handleExpiryOnce, signInAbove } from './expiredLogin'
import { isOutage } from './reasonText'
import { keepsSession, loginOver } from './renewal'
import type { ApiResponse } from './request'
import { notTransferred, withToken } from './withToken'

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
  /** Goes a second time where no answer has come: for what may be stored twice. */
  again?: boolean
  onProgress?: (progress: Progress) => void
}

const fileService = '/v1/system/file/upload'
/** Before the second try, ms: a gap in the line would swallow that, too. */
const gap = 5000

/** Sends one local file. Tells whoever is still on the page of every failure itself, and rejects. */
export async function uploadFile<Data = string>(options: UploadOptions): Promise<ApiResponse<Data>> {
  const { filePath, name = 'file', formData, header, headers, params, timeout = 10000, again, onProgress } = options
  const path = withParams(options.url, params)
  const isOpen = followTopPage()
  const fail = (reason: unknown, text = notTransferred): never => {
    if (isOpen()) toastInTurn(text)
    throw reason
  }

  const send = async (token: string) => {
    const transfer = () =>
      upload({
        url: config.baseUrl + (path === fileService ? `${fileService}/0` : path),
        path: filePath,
        name,
        fields: formData,
        headers: token && headers?.isToken !== false ? { ...header, Authorization: `Bearer ${token}` } : header,
        timeout,
        onProgress,
      })
    const { status, text } = await transfer().catch(async (reason) => {
      if (!again || !isOutage(reason)) throw reason
      await wait(gap)
      if (!isOpen()) throw reason
      return transfer()
    })
    const body = parseJson(text)
    const answer = (typeof body === 'object' && body ? body : {}) as Partial<ApiResponse<Data>>
    return { answer, code: Number(answer.code ?? status) }
  }
  const { answer, code } = await withToken(send, ({ code }) => code === 401).catch((reason) => {
    if (reason === loginOver) {
      void handleExpiryOnce(() => signInAbove('登录状态已过期，您可以继续留在该页面，或者重新登录?'))
      throw '请先登录后再进行操作'
    }
    // Who signed out meanwhile, or was asked for a phone number, knows why.
    if (keepsSession(reason) && !isOutage(reason)) throw reason
    return fail(reason)
  })

  if (code === 200 && answer.success === true) return answer as ApiResponse<Data>
  if (code === 500) return fail('500')
  // A picture is sent again without harm. Anything else may have been done behind a proxy that has lost patience.
  if (answer.code === undefined && !answer.message && path !== fileService) {
    return fail(new TransportError(transportCodes.interrupted, `No envelope, status ${code}`))
  }
  const message = answer.message || '内容存在违规'
  return fail(message, message)
}

/** Pictures and videos: the answer's `data` is the address of the stored file. A picture gets a minute. */
export const uploadToFileService = (options: Omit<UploadOptions, 'url'>) =>
  uploadFile({ timeout: 60_000, ...options, url: fileService })
