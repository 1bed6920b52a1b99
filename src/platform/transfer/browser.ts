import { fileOf, registerFile } from '../files'
import { TransportError, transportCodes } from '../http'
import { signatureHeader } from '../packageSignature'
import type { DownloadRequest, Progress, UploadRequest } from '.'

interface Call {
  method: string
  url: string
  headers?: Record<string, string>
  body?: XMLHttpRequestBodyInit
  timeout?: number
  answerAs: XMLHttpRequestResponseType
  /** Which way the bytes go that are counted. */
  counts: 'upload' | 'download'
  onProgress?: (progress: Progress) => void
}

/** `fetch` doesn't count what it sends, so this is the older way. */
function send({ method, url, headers = {}, body, timeout = 0, answerAs, counts, onProgress }: Call) {
  const call = new XMLHttpRequest()
  return new Promise<XMLHttpRequest>((resolve, reject) => {
    call.open(method, url)
    call.responseType = answerAs
    call.timeout = timeout
    for (const [name, value] of Object.entries(headers)) call.setRequestHeader(name, value)
    const counter = counts === 'upload' ? call.upload : call
    const begun = performance.now()
    counter.onprogress = ({ loaded, total, lengthComputable }) => {
      // Counted from the beginning. Only silence ends a transfer, as on phones: a slow line works.
      if (timeout) call.timeout = performance.now() - begun + timeout
      onProgress?.({ loaded, total: lengthComputable ? total : 0 })
    }
    call.onload = () => resolve(call)
    call.onerror = () => reject(new Error('网络中断'))
    call.ontimeout = () => reject(new Error('请求超时'))
    call.send(body)
  })
}

export async function upload({ path, name, fields = {}, ...call }: UploadRequest) {
  const file = fileOf(path)
  if (!file) throw new Error('文件已失效，请重新选择')
  const body = new FormData()
  for (const [field, value] of Object.entries(fields)) body.append(field, value)
  body.append(name, file, file.name)
  const isOffline = !navigator.onLine
  const sending = send({ ...call, method: 'POST', body, answerAs: 'text', counts: 'upload' })
  const { status, responseText } = await sending.catch(({ message }: Error) => {
    throw new TransportError(transportCodes.interrupted, message, isOffline)
  })
  return { status, text: responseText }
}

export async function download({ method = 'GET', fileName, ...call }: DownloadRequest) {
  const answer = await send({ ...call, method, answerAs: 'blob', counts: 'download' })
  return {
    status: answer.status,
    file: answer.status === 200 ? registerFile(answer.response as Blob, fileName) : undefined,
    signature: answer.getResponseHeader(signatureHeader) ?? undefined,
  }
}
