import { randomBytes } from 'node:crypto'
import { sameId, type Id } from '../../src/utils/sameId'
import type { Clock } from './clock'

const seconds = (name: string, fallback: number) => (Number(process.env[name]) || fallback) * 1000

const newToken = () => randomBytes(24).toString('base64url')

interface Token {
  end: number
  /** The refresh token that it was asked for with. */
  replaces?: string
}

export interface Session {
  userId: Id
  accessTokens: Map<string, Token>
  refreshTokens: Map<string, Token>
  /** Until then it may change the account's phone number: its user has proved that the old one is theirs. */
  provedUntil?: number
}

interface Tokens {
  accessToken: string
  refreshToken: string
}

/** Who is signed in. One session is one phone; its tokens change, the session stays until it is signed out. */
export function createSessions(clock: Clock) {
  const accessLife = seconds('PELLU_ACCESS_TOKEN_SECONDS', 3600)
  const refreshLife = seconds('PELLU_REFRESH_TOKEN_SECONDS', 30 * 24 * 3600)
  let sessions: Session[] = []
  let hearEnd = (_session: Session) => {}

  function end(isOver: (session: Session) => boolean) {
    const ended = sessions.filter(isOver)
    sessions = sessions.filter((session) => !ended.includes(session))
    ended.forEach(hearEnd)
  }

  const holding = (kind: 'accessTokens' | 'refreshTokens', token: string) =>
    sessions.find((session) => (session[kind].get(token)?.end ?? 0) > clock.now())

  function issue(session: Session, replaces?: string): Tokens {
    const now = clock.now()
    for (const tokens of [session.accessTokens, session.refreshTokens]) {
      for (const [token, { end }] of tokens) if (end <= now) tokens.delete(token)
    }
    const [accessToken, refreshToken] = [newToken(), newToken()]
    session.accessTokens.set(accessToken, { end: now + accessLife, replaces })
    session.refreshTokens.set(refreshToken, { end: now + refreshLife, replaces })
    return { accessToken, refreshToken }
  }

  /**
   * The session of a token that somebody shows. Only now it is known that the answer with it has arrived: until then its
   * user may need the refresh token of before.
   */
  function shown(kind: 'accessTokens' | 'refreshTokens', token: string) {
    const session = holding(kind, token)
    const replaced = session?.[kind].get(token)?.replaces
    if (replaced) session.refreshTokens.delete(replaced)
    return session
  }

  return {
    signIn(userId: Id): Tokens {
      end(({ refreshTokens }) => [...refreshTokens.values()].every((token) => token.end <= clock.now()))
      const session = { userId, accessTokens: new Map(), refreshTokens: new Map() }
      sessions.push(session)
      return issue(session)
    },
    of: (accessToken: string) => shown('accessTokens', accessToken),
    /** More tokens for whoever has just shown one. */
    issue,
    renew(refreshToken: string): Tokens | undefined {
      const session = shown('refreshTokens', refreshToken)
      return session && issue(session, refreshToken)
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
