import { handleSessionExpired } from '@/api/expiredLogin'
import { isOutage } from '@/api/reasonText'
import { loginOver } from '@/api/renewal'
import type { ApiResponse } from '@/api/request'
import { withToken } from '@/api/withToken'
import { config } from '@/config'
import { platformName } from '@/platform/device'
import { allowDocumentFolder, keepDocument, openDocument } from '@/platform/documents'
import { readText, removeFile, type LocalFile } from '@/platform/files'
import { parseJson } from '@/platform/http'
import { askDialog, toast, withOverlay } from '@/platform/messages'
import { download, type DownloadRequest } from '@/platform/transfer'
import { wait } from '@/platform/wait'
import { nameInAddress } from './fileAddress'

interface DownloadOptions {
  /** An absolute address or a server path. */
  url: string
  fileName?: string
  /** The folder for it, in Android's public documents. */
  dirName?: string
  method?: string
  data?: unknown
  header?: Record<string, unknown>
  /** Opens the file once it is saved (Android). */
  open?: boolean
  onProgress?: (progress: { progress: number; downloadedSize: number; totalSize: number }) => void
}

interface DownloadResult {
  fileName: string
  filePath: string
  absolutePath: string
  status: 200
}

/** Saves a file from the server where the user finds it, shows the progress and says where it went. */
export async function downloadFile(options: DownloadOptions): Promise<DownloadResult> {
  if (!options.url) throw new Error('下载地址不能为空')
  const { dirName = 'PL', open = false } = options
  const url = /^(https?|blob):/i.test(options.url) ? options.url : config.baseUrl + options.url
  const fileName = (options.fileName || nameIn(url)).replace(/[\\/:*?"<>|]/g, '_')
  if (!(await allowDocumentFolder())) throw new Error('未获取到存储权限，无法保存文件')

  // The access token is for our own server: any other host would get to act as the user.
  const isOwn = originOf(url) === originOf(config.baseUrl)

  const file = await withOverlay('正在下载', async (overlay) => {
    const ask = (token: string) =>
      askForFile({
        url,
        fileName,
        keep: { as: 'document', folder: dirName },
        timeout: 120000,
        headers: { ...(token && isOwn && { Authorization: `Bearer ${token}` }), ...textsIn(options.header) },
        ...bodyOf(options),
        onProgress({ loaded, total }) {
          if (!total) return
          const progress = Math.floor((loaded / total) * 100)
          overlay.setText(`下载中 ${progress}%`)
          options.onProgress?.({ progress, downloadedSize: loaded, totalSize: total })
        },
      })
    const isRefusal = ({ status, refusal }: FileAnswer) => isOwn && Number(refusal?.code ?? status) === 401
    const { status, file, refusal } = await withToken(ask, isRefusal).catch(fail)
    if (refusal) throw new Error(refusal.message || '下载失败')
    if (!file) throw new Error(`下载失败，状态码：${status}`)
    await keepDocument(file)
    return file
  })

  await tellWhere(file, dirName, open)
  return { fileName: file.name, filePath: file.path, absolutePath: file.path, status: 200 }
}

function nameIn(url: string) {
  const segment = nameInAddress(url)
  try {
    return decodeURIComponent(segment) || 'download.file'
  } catch {
    return segment
  }
}

function fail(reason: unknown): never {
  if (reason === loginOver) handleSessionExpired()
  // The renewal has told nobody.
  throw isOutage(reason) ? new Error('网络中断') : reason
}

const textsIn = (given: Record<string, unknown> = {}) =>
  Object.fromEntries(
    Object.entries(given)
      .filter(([, value]) => value !== undefined && value !== null)
      .map(([name, value]) => [name, String(value)]),
  )

function originOf(url: string) {
  try {
    return new URL(url).origin
  } catch {
    return undefined
  }
}

function bodyOf({ method = 'GET', data }: DownloadOptions): Pick<DownloadRequest, 'method' | 'body'> {
  if (method.toUpperCase() !== 'POST') return { method: 'GET' }
  return { method: 'POST', body: typeof data === 'string' ? data : JSON.stringify(data ?? {}) }
}

/** A phone that changes from one network to another loses the first try. */
async function downloadTwice(request: DownloadRequest) {
  try {
    return await download(request)
  } catch {
    await wait(3000)
    return download(request)
  }
}

interface FileAnswer {
  status: number
  file?: LocalFile
  refusal?: Partial<ApiResponse>
}

/** The backend refuses with status 200 too: its answer must not be kept as the user's spreadsheet. */
async function askForFile(request: DownloadRequest): Promise<FileAnswer> {
  const { status, file } = await downloadTwice(request)
  const refusal = file && (await refusalIn(file))
  if (refusal) await removeFile(file.path)
  return refusal ? { status, refusal } : { status, file }
}

const longestEnvelope = 65536

async function refusalIn({ path, size }: LocalFile) {
  const answer = size > longestEnvelope ? undefined : parseJson(await readText(path))
  const isEnvelope = typeof answer === 'object' && answer && ('success' in answer || 'code' in answer)
  const envelope = isEnvelope ? (answer as Partial<ApiResponse>) : undefined
  return envelope?.success === true ? undefined : envelope
}

async function tellWhere({ path, name }: LocalFile, dirName: string, open: boolean) {
  const platform = platformName()
  if (platform === 'ios') {
    void offerOpening(path, name)
    return
  }
  toast(platform === 'android' ? `文件已保存：/Documents/${dirName}/${name}` : `文件已保存：${name}`, 3000)
  if (open) await openDocumentFile(path, name)
}

async function offerOpening(path: string, name: string) {
  const { confirm } = await askDialog({
    title: '下载完成',
    text: 'iOS 如需保存到本地，请打开文件后点击右上角分享/储存。',
    confirmText: '打开文件',
    cancelText: '知道了',
  })
  if (confirm) await openDocumentFile(path, name)
}

/** Opens a saved file in the system's viewer; false when it can't. */
export async function openDocumentFile(path: string, name: string): Promise<boolean> {
  try {
    await openDocument(path, /\.([^.]+)$/.exec(name)?.[1]?.toLowerCase() ?? '')
    return true
  } catch (error) {
    console.warn('打开文件失败：', error)
    return false
  }
}
