import { isOutage } from '@/api/reasonText'
import { renewLogin } from '@/api/renewal'
import { request } from '@/api/request'
import { config } from '@/config'
import { getAccessToken } from '@/stores/session'
import { later } from '../later'

/** The little that the app needs of a realtime connection. It connects again by itself after a drop. */
export interface Connection {
  readonly connected: boolean
  readonly id?: string
  on(event: string, handler: (payload?: any) => void): unknown
  /** Waits for the connection when there is none yet. */
  emit(event: string, payload: unknown, acknowledge: Acknowledge): void
  /** Like `emit`, but takes a packet back that didn't leave in time; then `acknowledge` is never called. */
  emitWithin(milliseconds: number, event: string, payload: unknown, acknowledge: Acknowledge): void
  connect(): void
  disconnect(): void
}

export type Acknowledge = (status: unknown, id: unknown, clientMsgId: unknown) => void

const retryTime = 10_000

/** In the background nobody else does; the new token wakes the connection. A line that has just come back may go again. */
function renew() {
  renewLogin(request).catch((reason) => isOutage(reason) && later(retryTime, renew))
}

/** The protocol's client comes with the first connection: nobody else needs it. */
export async function openConnection(): Promise<Connection> {
  const { io } = await import('socket.io-client')
  let shownToken = ''
  const socket = io(config.baseUrl.replace(/\/app$/, ''), {
    path: '/app/socket.io',
    transports: ['websocket'],
    // Tokens live for minutes, the connection for days: each attempt shows the one that is good now.
    query: {
      get token() {
        return (shownToken = getAccessToken())
      },
    },
    autoConnect: false,
  })
  // A refusal ends the attempts, though a renewal may have brought another token while this one was under way.
  let mayRenew = true
  socket.on('connect', () => (mayRenew = true))
  socket.on('connect_error', () => {
    if (socket.active || !getAccessToken()) return
    if (getAccessToken() !== shownToken) return void socket.connect()
    // The new one may be refused, too: once is enough.
    if (mayRenew) renew()
    mayRenew = false
  })

  return {
    get connected() {
      return socket.connected
    },
    get id() {
      return socket.id
    },
    on: (event, handler) => socket.on(event, handler),
    emit: (event, payload, acknowledge) => void socket.emit(event, payload, acknowledge),
    emitWithin: (milliseconds, event, payload, acknowledge) =>
      void socket
        .timeout(milliseconds)
        .emit(event, payload, (error: unknown, ...answer: Parameters<Acknowledge>) => error || acknowledge(...answer)),
    // Asked a second time while it greets the server, the client would greet it twice, and the server hangs up on that.
    connect: () => void (socket.active || socket.connect()),
    disconnect: () => void socket.disconnect(),
  }
}
