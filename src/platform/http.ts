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
  ) {
    super(errMsg)
    this.name = 'TransportError'
  }
}

export const transportCodes = { badAddress: 600009, interrupted: 600003, systemFailure: 602001, timeout: 5 } as const

export async function http({ method, url, headers, body, timeout }: HttpRequest): Promise<HttpAnswer> {
  if (!isAddress(url)) throw new TransportError(transportCodes.badAddress, 'invalid URL')
  const abort = new AbortController()
  const timer = setTimeout(() => abort.abort(), timeout)
  try {
    const answer = await fetch(url, {
      method,
      headers: body === undefined ? headers : { 'Content-Type': 'application/json', ...headers },
      body: body === undefined ? undefined : JSON.stringify(body),
      signal: abort.signal,
      credentials: 'omit',
    })
    return { status: answer.status, body: parseJson(await answer.text()) }
  } catch (error) {
    if (abort.signal.aborted) throw new TransportError(transportCodes.timeout, 'timeout')
    if (error instanceof TypeError) throw new TransportError(transportCodes.interrupted, 'network interrupted')
    throw new TransportError(transportCodes.systemFailure, String(error))
  } finally {
    clearTimeout(timer)
  }
}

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
