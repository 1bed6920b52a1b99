import type { Id } from '../../src/utils/sameId'

interface ReceivedRequest {
  method: string
  /** Relative to the API's root, as in `route`. */
  path: string
  body: unknown
  userId?: Id
  headers: Record<string, string>
}

const kept = 2000

/** What arrived, oldest first. */
export class RequestLog extends Array<ReceivedRequest> {
  static override get [Symbol.species]() {
    return Array
  }

  /** Calls of one action, ids behind it included. */
  of(path: string) {
    return this.filter((request) => request.path === path || request.path.startsWith(`${path}/`))
  }

  record(request: ReceivedRequest) {
    if (this.length >= kept) this.shift()
    this.push(request)
  }
}
