/** Epoch milliseconds, a date or a date-time text. */
export type DateValue = number | string | Date | null | undefined

/**
 * The moment that the value names, in local time; nothing when it names none.
 * iPhones read "2026-05-01 10:00:00" only with slashes, and every browser takes a bare "2026-05-01" for London time.
 */
export function readDate(value: DateValue) {
  if (value === undefined || value === null || value === '') return undefined
  const isLocalText = typeof value === 'string' && /^\d+-\d+-\d+( |$)/.test(value)
  const date = new Date(isLocalText ? value.replace(/-/g, '/') : value)
  return Number.isNaN(date.getTime()) ? undefined : date
}

/** Numbers below this are seconds. */
const firstMilliseconds = 1e12

/** The same for a field that comes as seconds, as milliseconds, as either in a text, or as a date; 0 stands for none. */
export function readMoment(value: unknown) {
  const number = Number(value)
  if (number) return readDate(number < firstMilliseconds ? number * 1000 : number)
  return typeof value === 'string' && number !== 0 ? readDate(value) : undefined
}

export const twoDigits = (number: number) => String(number).padStart(2, '0')

/** "2026-12-23". */
export const dateText = (date: Date) =>
  [date.getFullYear(), twoDigits(date.getMonth() + 1), twoDigits(date.getDate())].join('-')

/** "2026-12-23 09:41:05". */
export const dateTimeText = (date: Date) =>
  `${dateText(date)} ${[date.getHours(), date.getMinutes(), date.getSeconds()].map(twoDigits).join(':')}`
