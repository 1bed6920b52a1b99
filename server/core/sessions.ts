import { randomBytes } from 'node:crypto'
import { sameId, type Id } from '../../src/utils/sameId'
import type { Clock } from './clock'

const seconds = (name: string, fallback: number) => (Number(process.env[name]) || fallback) * 1000

/** A replaced refresh token stays good this long: the answer that carried the new one may have been lost. */
const graceTime = 30_000

export interface Session {
  userId: Id
  accessTokens: Map<string, number>
  refreshTokens: Map<string, number>
  /** Until then it may change the account's phone number: its user has proved that the old one is theirs. */
  provedUntil?: number
}

interface Tokens {
  accessToken: string
  refreshToken: string
}

/** Who is signed in. One session is one phone; its tokens change, the session stays until it is signed out. */
export function createSessions(clock: Clock) {
  const accessLife = seconds('PELLU_ACCESS_TOKEN_SECONDS', 2 * 60)
  const refreshLife = seconds('PELLU_REFRESH_TOKEN_SECONDS', 30 * 24 * 3600)
  let sessions: Session[] = []
  let hearEnd = (_session: Session) => {}

  function end(isOver: (session: Session) => boolean) {
    const ended = sessions.filter(isOver)
    sessions = sessions.filter((session) => !ended.includes(session))
    ended.forEach(hearEnd)
  }

  const holding = (kind: 'accessTokens' | 'refreshTokens', token: string) =>
    sessions.find((session) => (session[kind].get(token) ?? 0) > clock.now())

  function issue(session: Session): Tokens {
    const now = clock.now()
    for (const tokens of [session.accessTokens, session.refreshTokens]) {
      for (const [token, end] of tokens) if (end <= now) tokens.delete(token)
    }
    const tokens = {
      accessToken: randomBytes(24).toString('base64url'),
      refreshToken: randomBytes(24).toString('base64url'),
    }
    session.accessTokens.set(tokens.accessToken, now + accessLife)
    session.refreshTokens.set(tokens.refreshToken, now + refreshLife)
    return tokens
  }

  return {
    signIn(userId: Id): Tokens {
      end(({ refreshTokens }) => [...refreshTokens.values()].every((time) => time <= clock.now()))
      const session = { userId, accessTokens: new Map(), refreshTokens: new Map() }
      sessions.push(session)
      return issue(session)
    },
    of: (accessToken: string) => holding('accessTokens', accessToken),
    /** More tokens for whoever has just shown one. */
    issue,
    renew(refreshToken: string): Tokens | undefined {
      const session = holding('refreshTokens', refreshToken)
      if (!session) return undefined
      const lastTime = session.refreshTokens.get(refreshToken) as number
      session.refreshTokens.set(refreshToken, Math.min(lastTime, clock.now() + graceTime))
      return issue(session)
    },
    /** Ends the session that either token belongs to. */
    signOut: (accessToken: string, refreshToken: string) =>
      end(({ accessTokens, refreshTokens }) => accessTokens.has(accessToken) || refreshTokens.has(refreshToken)),
    /** Ends them all: whoever wants to go on has to sign in again. */
    signOutEverywhere: (userId: Id) => end((session) => sameId(session.userId, userId)),
    /** Tells of each session that is over, so that what it opened can be closed. */
    onEnd: (listener: typeof hearEnd) => void (hearEnd = listener),
    /** Every access token given so far is refused from now on; renewing still works. */
    endAccess: () => sessions.forEach((session) => session.accessTokens.clear()),
  }
}

export type Sessions = ReturnType<typeof createSessions>
