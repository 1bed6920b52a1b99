import type { Connection } from '@/utils/socket/connection'
import type { SimulatedBackend } from './backend'
import type { Chance } from '../simulation/chance'
import type { Timeline } from '../simulation/timeline'

/** One connection through the air. Packets keep their order; once the line is dead they get lost unnoticed. */
export interface Link {
  userId: number
  toPhone(event: string, payload: unknown): void
  answer(run: () => void): void
}

interface Packet {
  event: string
  payload: Record<string, string>
  acknowledge: (...answer: any[]) => void
}

interface Air {
  timeline: Timeline
  chance: Chance
  backend: SimulatedBackend
  getUserId(): number
  isTokenGood(): boolean
  isOnline(): boolean
}

/** Behaves as the real protocol client does: buffers while it is down, tries again after a drop, gives up when refused. */
export function createSimulatedConnection({ timeline, chance, backend, getUserId, isTokenGood, isOnline }: Air) {
  const handlers = new Map<string, (payload?: unknown) => void>()
  const raise = (event: string, payload?: unknown) => handlers.get(event)?.(payload)
  const buffer: Packet[] = []
  let line: { link: Link; isAlive: boolean; toServer(packet: Packet): void } | undefined
  let isConnected = false
  let isTrying = false
  let isClosed = false

  function tryToConnect(delay: number) {
    if (isTrying || isConnected || isClosed) return
    isTrying = true
    timeline.after(delay, () => {
      isTrying = false
      if (isClosed) return
      if (!isOnline()) return tryToConnect(chance.between(1000, 5000))
      if (isTokenGood()) return openLine()
      raise('connect_error', new Error('登录状态已失效'))
    })
  }

  function openLine() {
    // Both directions deliver in the order of sending.
    const lane = () => {
      let last = 0
      return (run: () => void) => {
        last = Math.max(last, timeline.now() + chance.between(5, 250))
        timeline.at(last, () => opened.isAlive && run())
      }
    }
    const [down, up] = [lane(), lane()]
    const opened = {
      isAlive: true,
      link: {
        userId: getUserId(),
        toPhone: (event: string, payload: unknown) => down(() => raise(event, JSON.parse(JSON.stringify(payload)))),
        answer: down,
      },
      toServer: ({ event, payload, acknowledge }: Packet) =>
        up(() => backend.receive(opened.link, event, payload, acknowledge)),
    }
    line = opened
    backend.accept(opened.link)
    isTrying = true
    down(() => {
      isTrying = false
      if (isClosed) return
      isConnected = true
      for (const packet of buffer.splice(0)) opened.toServer(packet)
      raise('connect')
    })
  }

  function lose(noticedAfter: number, triesAgain: boolean) {
    const lost = line
    if (!lost?.isAlive) return
    lost.isAlive = false
    timeline.after(noticedAfter, () => {
      backend.forget(lost.link)
      if (isClosed || line !== lost) return
      isTrying = false
      const wasConnected = isConnected
      isConnected = false
      if (wasConnected) raise('disconnect', 'transport close')
      if (triesAgain) tryToConnect(chance.between(500, 5000))
    })
  }

  const connection: Connection = {
    get connected() {
      return isConnected
    },
    on: (event, handler) => handlers.set(event, handler),
    emit(event, payload, acknowledge) {
      const packet = { event, payload: payload as Record<string, string>, acknowledge }
      if (isConnected) line!.toServer(packet)
      else buffer.push(packet)
    },
    emitWithin: () => {},
    connect: () => tryToConnect(chance.between(5, 500)),
    disconnect() {
      isClosed = true
      isConnected = false
      if (line) line.isAlive = false
      if (line) backend.forget(line.link)
    },
  }
  return {
    connection,
    /** The line dies; the phone may go on sending into it for a while. */
    drop: () => lose(chance.pick([0, 200, 8000, 25_000]), true),
    /** The server hangs up: the protocol's client doesn't try again by itself. */
    hangUp: () => lose(50, false),
  }
}
