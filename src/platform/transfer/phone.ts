import { FileTransfer, type FileTransferError } from '@capacitor/file-transfer'
import { Encoding, Filesystem, type Directory } from '@capacitor/filesystem'
import { fileOf } from '../files'
import { TransportError, transportCodes } from '../http'
import { nativeRequest } from '../nativeHttp'
import { base64Of, folderOf, lendFile, placeOf } from '../nativeFiles'
import { signatureHeader } from '../packageSignature'
import type { DownloadRequest, Progress, UploadRequest } from '.'

/** What the shell rejects a refused transfer with; undefined when nobody answered. */
const refusalIn = (error: unknown) => {
  const refusal = (error as { data?: FileTransferError }).data
  return refusal?.httpStatus ? { status: refusal.httpStatus, text: refusal.body ?? '' } : undefined
}

/** The line broke, or the shell doesn't say what did; its other failures come before anything is sent. */
const isUnanswered = (error: unknown) =>
  ['OS-PLUG-FLTR-0008', 'OS-PLUG-FLTR-0011'].includes((error as FileTransferError).code)

/** Up to Android 10 the plugin wants the right to all files, also for the app's own cache. */
const isForbidden = (error: unknown) => (error as FileTransferError).code === 'OS-PLUG-FLTR-0006'

async function counting<Result>(
  url: string,
  onProgress: ((progress: Progress) => void) | undefined,
  run: () => Promise<Result>,
) {
  const listener =
    onProgress &&
    (await FileTransfer.addListener('progress', (state) => {
      if (state.url !== url) return
      onProgress({ loaded: state.bytes, total: state.lengthComputable ? state.contentLength : 0 })
    }))
  try {
    return await run()
  } finally {
    await listener?.remove()
  }
}

/** Else the system would ask again at each photo. */
let hasRefusedFiles = false

/** The part of an upload that its copy for the shell takes. */
const copyShare = 0.2

export function upload(request: UploadRequest) {
  // The streaming way sends the file alone; with more fields the form passes through memory.
  if (request.fields) return uploadForm(request)
  const file = fileOf(request.path)
  if (!file) return uploadStreaming(request)
  if (hasRefusedFiles) return uploadForm(request)
  const { onProgress } = request
  const { size, type } = file
  let shown = 0
  // Uploads to one address hear of each other, and a bar never runs back.
  const show = (part: number) =>
    onProgress?.({ loaded: (shown = Math.max(shown, Math.min(part, 1) * size)), total: size })
  return lendFile(
    file,
    'uploads',
    (path) =>
      uploadStreaming({
        ...request,
        path,
        type,
        onProgress:
          onProgress && (({ loaded, total }) => show(copyShare + (1 - copyShare) * (loaded / (total || size)))),
      }),
    (copied) => show(copyShare * (copied / size)),
  ).catch((error) => {
    if (!isForbidden(error)) throw error
    hasRefusedFiles = true
    return uploadForm(request)
  })
}

async function uploadForm({ url, path, name, fields = {}, headers, timeout }: UploadRequest) {
  const file = fileOf(path)
  if (!file) throw new Error('文件已失效，请重新选择')
  const parts = [
    ...Object.entries(fields).map(([key, value]) => ({ type: 'string', key, value })),
    {
      type: 'base64File',
      key: name,
      value: await base64Of(file),
      // Android sends only half of each letter, and half of "上" ends the line.
      fileName: encodeURIComponent(file.name),
      contentType: file.type,
    },
  ]
  const isOffline = !navigator.onLine
  const { status, data } = await nativeRequest({
    url,
    method: 'POST',
    headers: { ...headers, 'Content-Type': 'multipart/form-data' },
    dataType: 'formData',
    data: parts,
    timeout,
  }).catch(({ message }: Error) => {
    throw new TransportError(transportCodes.interrupted, message, isOffline)
  })
  return { status, text: typeof data === 'string' ? data : JSON.stringify(data) }
}

async function uploadStreaming(request: UploadRequest & { type?: string }) {
  const { url, path, name, type, headers, timeout, onProgress } = request
  const isOffline = !navigator.onLine
  try {
    const { responseCode, response } = await counting(url, onProgress, () =>
      FileTransfer.uploadFile({
        url,
        path,
        fileKey: name,
        mimeType: type,
        headers,
        connectTimeout: timeout,
        readTimeout: timeout,
        progress: Boolean(onProgress),
      }),
    )
    return { status: Number(responseCode), text: response ?? '' }
  } catch (error) {
    const refusal = refusalIn(error)
    if (refusal) return refusal
    if (!isUnanswered(error)) throw error
    throw new TransportError(transportCodes.interrupted, (error as FileTransferError).message, isOffline)
  }
}

export async function download(request: DownloadRequest) {
  const { folder, directory } = folderOf(request)
  await makeFolder(folder, directory)
  const isDocument = request.keep.as === 'document'
  const name = isDocument ? await freeName(request.fileName, folder, directory) : request.fileName
  const { uri } = await Filesystem.getUri({ path: `${folder}/${name}`, directory })

  let status: number | undefined
  try {
    status = await (request.method === 'POST' ? downloadThroughMemory(request, uri) : downloadStreaming(request, uri))
  } finally {
    // Half a file would keep the name from the next try.
    if (status !== 200) await Filesystem.deleteFile(placeOf(uri)).catch(() => undefined)
  }
  if (status !== 200) return { status }
  const { size } = await Filesystem.stat(placeOf(uri))
  request.onProgress?.({ loaded: size, total: size })
  const signature = isDocument ? undefined : await readSignature(request.url)
  return { status, file: { path: uri, name, size }, signature }
}

/** A full disk refuses every name. */
const mostRefusals = 50

/**
 * "订单数据.xlsx", then "订单数据 (1).xlsx": whoever fills in a document must find it again. Android keeps the documents of
 * a former install, which this one neither sees nor may write: only trying tells.
 */
async function freeName(name: string, folder: string, directory: Directory) {
  for (let copy = 0, refusals = 0; ; copy++) {
    const free = copy ? name.replace(/(\.[^.]*)?$/, ` (${copy})$&`) : name
    const place = { path: `${folder}/${free}`, directory }
    if (await isTaken(place)) continue
    try {
      await Filesystem.writeFile({ ...place, data: ' ', encoding: Encoding.UTF8 })
      await Filesystem.deleteFile(place)
      return free
    } catch (error) {
      if (++refusals > mostRefusals) throw error
    }
  }
}

const isTaken = (place: { path: string; directory: Directory }) =>
  Filesystem.stat(place).then(
    () => true,
    () => false,
  )

/** The shell refuses to make a folder that is there already. */
async function makeFolder(path: string, directory: Directory) {
  try {
    await Filesystem.mkdir({ path, directory, recursive: true })
  } catch {
    await Filesystem.stat({ path, directory }).catch(() => {
      throw new Error(`创建文件夹失败：${path}`)
    })
  }
}

async function downloadStreaming(request: DownloadRequest, uri: string) {
  const { url, headers, timeout, onProgress } = request
  try {
    const limits = { connectTimeout: timeout, readTimeout: timeout }
    await counting(url, onProgress, () =>
      FileTransfer.downloadFile({ url, path: uri, headers, ...limits, progress: Boolean(onProgress) }),
    )
    return 200
  } catch (error) {
    if (isForbidden(error)) return downloadThroughMemory(request, uri)
    const refusal = refusalIn(error)
    if (refusal) return refusal.status
    throw error
  }
}

/** The streaming way sends no body, so what is asked for with one passes through memory, uncounted. */
async function downloadThroughMemory({ url, method, headers, body, timeout }: DownloadRequest, uri: string) {
  const { status, data } = await nativeRequest({
    url,
    method,
    headers,
    data: body,
    responseType: 'blob',
    timeout,
  })
  // The shell hands JSON over as a record, anything else as base64.
  const content = typeof data === 'string' ? { data } : { data: JSON.stringify(data), encoding: Encoding.UTF8 }
  if (status === 200) await Filesystem.writeFile({ ...placeOf(uri), ...content })
  return status
}

/** The streaming way hands over no headers, so the signature is asked for by itself. */
async function readSignature(url: string) {
  const { headers } = await nativeRequest({ url, method: 'HEAD' })
  const name = Object.keys(headers).find((header) => header.toLowerCase() === signatureHeader.toLowerCase())
  return name && headers[name]
}
