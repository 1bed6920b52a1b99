import { createClock } from './clock'
import { createFaults } from './faults'
import { RequestLog } from './requests'
import type { Push } from './route'
import { createSessions, type Sessions } from './sessions'
import { createSms } from './sms'
import { createDb, type World } from './table'

export interface BackendOptions {
  world?: World
  /** Receives the lines meant for the developer; none when the server is to be silent. */
  print?: (line: string) => void
  /** Sign-ins to go on with. */
  sessions?: Sessions
}

/** Everything one server knows. Nothing of it is shared with another server in the same process. */
export function createBackend({ world = 'town', print = () => {}, ...kept }: BackendOptions = {}) {
  const clock = createClock()
  const sessions = kept.sessions ?? createSessions(clock)
  return {
    clock,
    sessions,
    db: createDb(world, clock),
    faults: createFaults(sessions),
    sms: createSms(clock, print),
    requests: new RequestLog(),
    unknownCalls: [] as string[],
    print,
    /** Set by the sockets once they are attached. */
    push: (() => {}) as Push,
  }
}

export type Backend = ReturnType<typeof createBackend>

/** What most rules need of it. */
export interface Town extends Pick<Backend, 'db'> {
  clock: Pick<Backend['clock'], 'now'>
}
