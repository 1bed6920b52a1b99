import type { Server as HttpServer } from 'node:http'
import { setTimeout as wait } from 'node:timers/promises'
import { Server, type Socket } from 'socket.io'
import { sameId, type Id } from '../../src/utils/sameId'
import { people, type Person } from '../world/people'
import { originOutside, withOrigin, withoutOrigin } from './addresses'
import { Refusal } from './answer'
import type { Backend } from './backend'
import type { Session } from './sessions'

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

/** A token ends after minutes; its session lives as long as the connection. */
const sessionOf = (socket: Socket) => socket.data.session as Session

const originOf = ({ handshake: { headers } }: Socket) =>
  originOutside(`http://${headers.host}`, headers['x-forwarded-proto'])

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
  const openSockets = () => [...io.sockets.sockets.values()]
  const socketsOf = (userId: Id) => openSockets().filter((socket) => sameId(sessionOf(socket).userId, userId))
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
    const session = backend.sessions.of(String(socket.handshake.query.token))
    if (!backend.db(people).find(session?.userId)) return next(new Error('登录状态已失效'))
    socket.data.session = session
    next()
  })
  io.on('connection', (socket) => {
    for (const [event, handler] of handlers) {
      socket.on(event, (...args: unknown[]) => void receive(backend, socket, event, handler, args))
    }
  })
  // This says goodbye first: clients then stay away until the app asks them to connect.
  backend.sessions.onEnd((session) => {
    for (const socket of openSockets()) if (sessionOf(socket) === session) socket.disconnect(true)
  })
  return {
    /** Breaks the line of one user, or of everybody, as a lost network does: clients connect again by themselves. */
    cut: (userId?: Id) => {
      for (const socket of userId === undefined ? openSockets() : socketsOf(userId)) socket.conn.close()
    },
    close: () => io.disconnectSockets(true),
  }
}

async function receive(backend: Backend, socket: Socket, event: string, handler: SocketHandler, args: unknown[]) {
  const user = backend.db(people).find(sessionOf(socket).userId)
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
