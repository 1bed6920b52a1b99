import { Page } from './page'

/** The envelope of every answer. */
export interface Answer {
  code: number | string
  success: boolean
  message: string
  data: unknown
  /** Rows of all pages, in paged lists. */
  total?: number
}

/**
 * `ok<Article>(record)`: the type is the one that the app's own call promises in `src/api`, so that the two can't drift
 * apart. Without a type only `null` passes.
 */
export function ok(): Answer
export function ok<Data = null>(data: NoInfer<Data> | PageOf<NoInfer<Data>>, message?: string): Answer
export function ok(data: unknown = null, message = '操作成功'): Answer {
  const answer = { code: 200, success: true, message }
  return data instanceof Page ? { ...answer, data: data.rows, total: data.total } : { ...answer, data }
}

/** A list may be answered by one of its pages. */
type PageOf<Data> = Data extends (infer Row)[] ? Page<Row> : never

export const refuse = (message: string, code: number | string = 400): Answer => ({
  code,
  success: false,
  message,
  data: null,
})

/** Thrown where returning `refuse(...)` is out of reach; the caller gets its sentence as an ordinary refusal. */
export class Refusal extends Error {}

/** Thrown to refuse a token; the answer takes the form that the server's switch says. */
export class TokenRefused extends Error {}
