/** Epoch milliseconds, a date or a date-time text. */
export type DateValue = number | string | Date | null | undefined

/**
 * The moment that the value names in the phone's own time; nothing when it names none. The server's: `serverTime.ts`.
 * iPhones read "2026-05-01 10:00:00.0" only with slashes and without the fraction, and every browser takes a bare "2026-05-01" for London time.
 */
export function readDate(value: DateValue) {
  if (value === undefined || value === null || value === '') return undefined
  const isLocalText = typeof value === 'string' && /^\d+-\d+-\d+( |$)/.test(value)
  const date = new Date(isLocalText ? value.replace(/-/g, '/').replace(/\.\d+$/, '') : value)
  return Number.isNaN(date.getTime()) ? undefined : date
}

export const twoDigits = (number: number) => String(number).padStart(2, '0')

/** "2026年5月1日 9:41:05": a clock that runs beside a code, so that nobody takes a picture of the code for the code. */
export function runningClock(date: Date) {
  const day = `${date.getFullYear()}年${date.getMonth() + 1}月${date.getDate()}日`
  return `${day} ${date.getHours()}:${twoDigits(date.getMinutes())}:${twoDigits(date.getSeconds())}`
}

/** "2026-12-23". */
export const dateText = (date: Date) =>
  [date.getFullYear(), twoDigits(date.getMonth() + 1), twoDigits(date.getDate())].join('-')

/** "2026-12-23 09:41:05". */
export const dateTimeText = (date: Date) =>
  `${dateText(date)} ${[date.getHours(), date.getMinutes(), date.getSeconds()].map(twoDigits).join(':')}`
