export interface HttpRequest {
  method: string
  url: string
  headers?: Record<string, string>
  /** Sent as JSON. */
  body?: unknown
  timeout: number
}

export interface HttpAnswer {
  status: number
  /** The parsed JSON body; undefined when the body is empty or no JSON. */
  body: unknown
}

/** What a call without any answer rejects with. */
export class TransportError extends Error {
  constructor(
    readonly errCode: number,
    readonly errMsg: string,
    /** The phone was offline when the call began: nothing can have arrived. */
    readonly neverLeft = false,
  ) {
    super(errMsg)
    this.name = 'TransportError'
  }
}

export const transportCodes = { badAddress: 600009, interrupted: 600003, systemFailure: 602001, timeout: 5 } as const

export async function http(request: HttpRequest): Promise<HttpAnswer> {
  if (!isAddress(request.url)) throw new TransportError(transportCodes.badAddress, 'invalid URL')
  const abort = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined
  // The phone's own network stack doesn't hear the signal, and counts each part of a call by itself.
  const patience = new Promise<never>((_, reject) => {
    timer = setTimeout(() => {
      reject(new TransportError(transportCodes.timeout, 'timeout'))
      abort.abort()
    }, request.timeout)
  })
  try {
    return await Promise.race([send(request, abort.signal), patience])
  } finally {
    clearTimeout(timer)
  }
}

async function send({ body, timeout, ...call }: HttpRequest, signal: AbortSignal): Promise<HttpAnswer> {
  const isOffline = globalThis.navigator?.onLine === false
  const data = body === undefined ? undefined : JSON.stringify(body)
  if (data) call.headers = { 'Content-Type': 'application/json', ...call.headers }
  try {
    if (__PHONE__ && call.method !== 'GET') {
      const { nativeRequest } = await import('./nativeHttp')
      const answer = await nativeRequest({ ...call, data, timeout })
      return { status: answer.status, body: typeof answer.data === 'string' ? parseJson(answer.data) : answer.data }
    }
    // Where a server lets its files be kept, its answers may be, too: the next person here would see the last one's.
    const answer = await fetch(call.url, { ...call, body: data, signal, credentials: 'omit', cache: 'no-store' })
    return { status: answer.status, body: parseJson(await answer.text()) }
  } catch (error) {
    if (isBrokenLine(error)) throw new TransportError(transportCodes.interrupted, 'network interrupted', isOffline)
    throw new TransportError(transportCodes.systemFailure, String(error))
  }
}

/** Browsers reject with a TypeError, the phone's network stack with the name of the failure as its code. */
const isBrokenLine = (error: unknown) =>
  error instanceof TypeError || typeof (error as { code?: unknown } | undefined)?.code === 'string'

export function parseJson(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

function isAddress(url: string) {
  try {
    return /^https?:$/.test(new URL(url).protocol)
  } catch {
    return false
  }
}
