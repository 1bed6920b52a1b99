/** The envelope of every answer. */
export interface Answer {
  code: number | string
  success: boolean
  message: string
  data: unknown
  /** Rows of all pages, in paged lists. */
  total?: number
}

export const ok = (data: unknown = null, message = '操作成功', total?: number): Answer => ({
  code: 200,
  success: true,
  message,
  data,
  total,
})

export const refuse = (message: string, code: number | string = 500): Answer => ({
  code,
  success: false,
  message,
  data: null,
})

/** Thrown where returning `refuse(...)` is out of reach; the caller gets its sentence as an ordinary refusal. */
export class Refusal extends Error {}

/** Thrown to refuse a token; the answer takes the form that the server's switch says. */
export class TokenRefused extends Error {}
