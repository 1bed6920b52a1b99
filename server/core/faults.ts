import type { Sessions } from './sessions'

/** How a refused access token is told: real gateways and servers use all four. */
type TokenRefusal = 'http401' | 'http403' | 'code401' | 'code403text'

/** Something that goes wrong outside the app. Without an answer of its own, the call is only delayed. */
interface Fault {
  /** An action such as "article/pubArticle" (ids behind it included), or the name of a socket event. */
  path: string
  /** Calls it hits: 1 unless told otherwise; `Infinity` until `clear`. */
  times?: number
  delay?: number
  /** An answer over HTTP waits for it. */
  until?: Promise<unknown>
  /** The app hears that the line broke. true: before the call is done. "answer": it is done, its answer gets lost. */
  drop?: boolean | 'answer'
  /** The call is done, and not a byte comes back: the browser sends it again by itself, and the app hears of nothing. */
  unheard?: boolean
  status?: number
  code?: number | string
  success?: boolean
  message?: string
  /** The whole JSON answer; an empty text is an empty body. */
  body?: unknown
  html?: string
}

export function createFaults(sessions: Sessions) {
  let waiting: Fault[] = []
  let tokenRefusal: TokenRefusal = 'http401'
  return {
    add: (fault: Fault) => void waiting.push({ ...fault }),
    /** Holds the next call back until the answer of this is called. */
    hold(fault: Fault) {
      let goOn = () => {}
      const until = new Promise<void>((resolve) => (goOn = resolve))
      waiting.push({ ...fault, until })
      return goOn
    },
    clear: () => void (waiting = []),
    /** Refuses the access tokens given so far, and tells this and every later refusal in the given form. */
    refuseTokens(form: TokenRefusal) {
      tokenRefusal = form
      sessions.endAccess()
    },
    tokenRefusal: () => tokenRefusal,
    /** The fault that hits this call, used up by it. */
    take(path: string): Fault | undefined {
      const fault = waiting.find((one) => path === one.path || path.startsWith(`${one.path}/`))
      if (!fault) return undefined
      fault.times = (fault.times ?? 1) - 1
      if (fault.times <= 0) waiting = waiting.filter((one) => one !== fault)
      return fault
    },
  }
}

/** The JSON text, page or envelope that the fault answers with; undefined when the call itself goes through. */
export function faultAnswer({ status, code, success, message, body, html }: Fault): Response | undefined {
  if (html !== undefined) return new Response(html, { status: status ?? 200, headers: { 'Content-Type': 'text/html' } })
  if (body === '') return new Response('', { status: status ?? 200 })
  if (body !== undefined) return Response.json(body, { status: status ?? 200 })
  if ([status, code, success, message].every((value) => value === undefined)) return undefined
  const envelope = { code: code ?? status ?? 500, success: success ?? false, message: message ?? '', data: null }
  return Response.json(envelope, { status: status ?? 200 })
}
