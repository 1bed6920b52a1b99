import type { Server as HttpServer } from 'node:http'
import { setTimeout as wait } from 'node:timers/promises'
import { Server, type Socket } from 'socket.io'
import type { Id } from '../../src/utils/sameId'
import { people, type Person } from '../world/people'
import { withOrigin, withoutOrigin } from './addresses'
import { Refusal } from './answer'
import type { Backend } from './backend'

export interface SocketCall extends Pick<Backend, 'db' | 'clock' | 'push'> {
  user: Person
  payload: Record<string, unknown>
  /** Answers the sender's acknowledgement with these arguments. */
  reply(...args: unknown[]): void
  socket: Socket
}

type SocketHandler = (call: SocketCall) => void | Promise<void>

const handlers = new Map<string, SocketHandler>()

/** Declares what happens when a client sends this event. */
export function onSocket(event: string, handler: SocketHandler) {
  if (handlers.has(event)) throw new Error(`Socket event ${event} is answered in two places`)
  handlers.set(event, handler)
}

const originOf = ({ handshake }: Socket) => `http://${handshake.headers.host}`

const localized = (socket: Socket, payload: unknown) =>
  payload === undefined ? [] : [JSON.parse(withOrigin(JSON.stringify(payload), originOf(socket)))]

/** Adds the realtime half to a server that already answers HTTP, and to its `push`. */
export function attachSockets(backend: Backend, httpServer: HttpServer) {
  // Other websockets on the same port, such as the development server's own, are left alone.
  const io = new Server(httpServer, {
    path: '/app/socket.io',
    transports: ['websocket'],
    destroyUpgrade: false,
    serveClient: false,
    cors: { origin: '*' },
  })
  const socketsOf = (userId: Id) =>
    [...io.sockets.sockets.values()].filter((socket) => String(socket.data.userId) === String(userId))
  const chosen = (userId?: Id) => (userId === undefined ? [...io.sockets.sockets.values()] : socketsOf(userId))
  backend.push = (userId, event, payload) => {
    const deliver = () => {
      for (const socket of socketsOf(userId)) socket.emit(event, ...localized(socket, payload))
    }
    const fault = backend.faults.take(event)
    if (fault?.drop) return
    if (fault?.delay) setTimeout(deliver, fault.delay)
    else deliver()
  }

  io.use((socket, next) => {
    const user = backend.db(people).find(backend.sessions.userId(String(socket.handshake.query.token)))
    if (!user) return next(new Error('登录状态已失效'))
    socket.data.userId = user.id
    next()
  })
  io.on('connection', (socket) => {
    for (const [event, handler] of handlers) {
      socket.on(event, (...args: unknown[]) => void receive(backend, socket, event, handler, args))
    }
  })
  const hangUp = (userId?: Id) => {
    for (const socket of chosen(userId)) socket.disconnect(true)
  }
  backend.hangUp = hangUp
  return {
    /** Breaks the line of one user, or of everybody, as a lost network does: clients connect again by themselves. */
    cut: (userId?: Id) => {
      for (const socket of chosen(userId)) socket.conn.close()
    },
    /** Says goodbye first: clients then stay away until the app asks them to connect. */
    hangUp,
    close: () => io.disconnectSockets(true),
  }
}

async function receive(backend: Backend, socket: Socket, event: string, handler: SocketHandler, args: unknown[]) {
  const user = backend.db(people).find(socket.data.userId)
  if (!user) return
  const last = args.at(-1)
  const acknowledge = typeof last === 'function' ? (last as (...answer: unknown[]) => void) : undefined
  const sent = typeof args[0] === 'object' && args[0] ? args[0] : {}
  const payload = withoutOrigin(sent as Record<string, unknown>, originOf(socket))
  const fault = backend.faults.take(event)
  if (fault?.drop === true) return
  const reply = async (...answer: unknown[]) => {
    if (fault?.delay) await wait(fault.delay)
    if (!fault?.drop) acknowledge?.(...answer)
  }
  try {
    await handler({ ...backend, user, payload, reply, socket })
  } catch (error) {
    if (!(error instanceof Refusal)) console.error(`Socket event ${event}:`, error)
    socket.emit('error', error instanceof Error ? error.message : String(error))
  }
}
