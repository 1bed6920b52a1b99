import type { LocalFile } from '../files'

export interface Progress {
  /** Bytes. */
  loaded: number
  /** 0 while nobody knows. */
  total: number
}

export interface UploadRequest {
  url: string
  /** Path of a local file. */
  path: string
  /** Name of the field that carries the file. */
  name: string
  fields?: Record<string, string>
  headers?: Record<string, string>
  timeout: number
  onProgress?: (progress: Progress) => void
}

export interface DownloadRequest {
  url: string
  method?: 'GET' | 'POST'
  headers?: Record<string, string>
  body?: string
  timeout?: number
  /** What is done with the file: a document that the user keeps (in this folder), or an update of the app. */
  keep: { as: 'document'; folder: string } | { as: 'package' }
  fileName: string
  onProgress?: (progress: Progress) => void
}

interface DownloadAnswer {
  status: number
  /** The file that was written; missing when the status is no 200. */
  file?: LocalFile
}

/** Both reject when there is no answer at all, an upload with a `TransportError`; a refusal is an answer. */
interface Carrier {
  upload(request: UploadRequest): Promise<{ status: number; text: string }>
  download(request: DownloadRequest): Promise<DownloadAnswer & { signature?: string }>
}

const carrier = (): Promise<Carrier> => (__PHONE__ ? import('./phone') : import('./browser'))

export const upload = async (request: UploadRequest) => (await carrier()).upload(request)

/** Where each update package came from, and what its sender signed it with. */
const packageSources = new Map<string, { url: string; signature?: string }>()

export const packageSource = (path: string) => packageSources.get(path)

export async function download(request: DownloadRequest): Promise<DownloadAnswer> {
  const { status, file, signature } = await (await carrier()).download(request)
  if (file && request.keep.as === 'package') packageSources.set(file.path, { url: request.url, signature })
  return { status, file }
}
