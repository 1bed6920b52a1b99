export type Id = string | number

/** Ids arrive as numbers and as texts. A missing id equals nothing. */
export const sameId = (a: Id | null | undefined, b: Id | null | undefined) =>
  a !== undefined && a !== null && a !== '' && String(a) === String(b)
