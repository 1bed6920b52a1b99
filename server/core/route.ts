import type { Id } from '../../src/utils/sameId'
import type { Person } from '../world/people'
import type { Answer } from './answer'
import type { Backend } from './backend'
import type { Session } from './sessions'

/** A guest may call; `user` is whoever sent a token. */
export const anyone = 'anyone'
/** A good access token and a phone number on the account. */
export const signedIn = 'signedIn'
/**
 * A good access token; the account may still lack its phone number. For what the app asks by itself: a user who has
 * only looked around is not to be asked for one.
 */
export const signedInAnyAccount = 'signedInAnyAccount'
type Access = typeof anyone | typeof signedIn | typeof signedInAnyAccount

/** The names behind ":" in a path. */
type ParamNames<Path extends string> = Path extends `${infer First}/${infer Rest}`
  ? ParamNames<First> | ParamNames<Rest>
  : Path extends `:${infer Name}`
    ? Name
    : never

export type Push = (userId: Id, event: string, payload?: unknown) => void

export interface Call<Path extends string = string, Rule extends Access = Access> extends Pick<
  Backend,
  'db' | 'clock' | 'push' | 'sms' | 'sessions'
> {
  user: Rule extends typeof anyone ? Person | undefined : Person
  session: Rule extends typeof anyone ? Session | undefined : Session
  params: Record<ParamNames<Path>, string>
  query: Record<string, string>
  /** The JSON record, or the form's fields with its files; an empty record when something else was sent. */
  body: Record<string, unknown>
  /** The JSON as it was sent, for the calls whose body is a list or one bare id. */
  sent: unknown
  request: Request
  /** Scheme and host under which the caller reaches this server. */
  origin: string
}

type Handler<Path extends string, Rule extends Access> = (
  call: Call<Path, Rule>,
) => Answer | Response | Promise<Answer | Response>

interface Options {
  method?: 'GET' | 'POST' | 'DELETE'
}

export interface Route {
  method: string
  path: string
  access: Access
  handler: Handler<string, Access>
}

/** What this program can answer; the same for every server in the process. */
export const routes: Route[] = []

export const apiRoot = '/app/v1/system/'

/** Declares an answer. Paths are relative to the API's root; a leading "/" starts at the server's. */
export function route<Path extends string, Rule extends Access>(
  path: Path,
  access: Rule,
  handler: Handler<Path, Rule>,
  { method = 'POST' }: Options = {},
) {
  const fullPath = path.startsWith('/') ? path : apiRoot + path
  if (routes.some((known) => known.method === method && known.path === fullPath)) {
    throw new Error(`${method} ${path} is answered in two places`)
  }
  routes.push({ method, path: fullPath, access, handler: handler as unknown as Handler<string, Access> })
}
