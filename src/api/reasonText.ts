import { TransportError, transportCodes } from '@/platform/http'
import { toastInTurn } from '@/platform/messages'
import { isForUsers } from '@/utils/isForUsers'

/** Why a login could not be renewed: for the log, not for the user. */
export class RenewalError extends Error {}

/**
 * The sentence to show for what a call was rejected with. Empty when there is nothing to add:
 * status codes and broken lines were told by the request layer, and a second toast would hide the first.
 * Only of a time-out it says nothing.
 */
export function reasonText(reason: unknown, fallback = ''): string {
  if (reason instanceof TransportError)
    return reason.errCode === transportCodes.timeout ? fallback || '请求超时，请重试' : ''
  if (typeof reason === 'number') return ''
  if (typeof reason === 'string') return /^\d{3}$/.test(reason) ? '' : reason || fallback
  if (reason instanceof RenewalError) return '登录已过期'
  const message = (reason as { message?: unknown } | undefined)?.message
  return isForUsers(message) ? message : fallback
}

/** Nobody refused: the line or the server failed, and the same call may succeed later. */
export const isOutage = (reason: unknown) =>
  reason instanceof TransportError || reason === '500' || (typeof reason === 'number' && reason >= 500)

/** Without an answer, what was asked for may have been done all the same. */
export const mayBeDone = (reason: unknown) =>
  isOutage(reason) && !(reason instanceof TransportError && reason.neverLeft)

/** Tells the user why something failed, unless they know it already. */
export function toastReason(reason: unknown, fallback?: string) {
  const text = reasonText(reason, fallback)
  if (text) toastInTurn(text)
}

/** For a page with a sentence of its own: the server's reason replaces it, a lost line is told before it. */
export const toastFailure = (reason: unknown, text: string) => toastInTurn(reasonText(reason, text) || text)

/** Where the request layer's own words are enough: only of a time-out it has none. */
export function toastTimeout(reason: unknown, fallback?: string) {
  if (reason instanceof TransportError) toastReason(reason, fallback)
}
