import type { Picture } from '@/api/payee'

/** The addresses of a shop's pictures; some records hold nothing but the address. */
export const picturesOf = (pictures: readonly (Picture | string)[] | null | undefined) =>
  (pictures ?? []).map((picture) => (typeof picture === 'string' ? picture : picture.filePath)).filter(Boolean)
