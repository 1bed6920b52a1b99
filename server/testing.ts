import type { Answer } from './core'
import { findPayment } from './commerce/payments'
import type { RunningServer } from './index'

type Data = Record<string, unknown>

/** Calls a server as the app does. `as` is the id of a person who signs in for it, or an access token. */
export async function call<Result = Data>(
  server: RunningServer,
  path: string,
  body?: unknown,
  as?: number | string,
  method = 'POST',
) {
  const token = typeof as === 'number' ? server.sessions.signIn(as).accessToken : as
  const response = await fetch(`${server.url}/app/v1/system/${path}`, {
    method,
    headers: { 'Content-Type': 'application/json', ...(token && { Authorization: `Bearer ${token}` }) },
    body: JSON.stringify(body),
  })
  return { status: response.status, ...((await response.json()) as Answer & { data: Result }) }
}

/** Somebody has paid what a trade asks for by now. */
export const payTrade = (server: RunningServer, orderNo: unknown) =>
  call(server, 'dev/pay', { orderNo, amount: findPayment(server.db, orderNo)!.amount / 100 })
