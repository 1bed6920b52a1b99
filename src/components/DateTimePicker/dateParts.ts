import { twoDigits } from '@/utils/dates'

/** Year, month, day and perhaps hour and minute, as people write them: January is 1. No zone, no moment. */
export type DateParts = readonly number[]

/** "2026-12-23 09:41:05": its first parts. */
export const readParts = (text: string, count: number): DateParts =>
  (text.match(/\d+/g) ?? []).slice(0, count).map(Number)

export function partsText([year = 0, month = 0, day = 0, ...time]: DateParts) {
  const date = [year, twoDigits(month), twoDigits(day)].join('-')
  return time.length ? `${date} ${time.map(twoDigits).join(':')}:00` : date
}

const daysIn = (year: number, month: number) => new Date(Date.UTC(year, month, 0)).getUTCDate()

const usual = [
  () => [0, 9999],
  () => [1, 12],
  ([year = 0, month = 0]: DateParts) => [1, daysIn(year, month)],
  () => [0, 23],
  () => [0, 59],
] as ((parts: DateParts) => [number, number])[]

interface DateRange {
  earliest: DateParts
  latest: DateParts
}

/** The first and the last value that a part may take, given those before it. */
export function boundsOf(parts: DateParts, index: number, { earliest, latest }: DateRange): [number, number] {
  const [first, last] = usual[index]!(parts)
  const startsLike = (edge: DateParts) => edge.slice(0, index).every((part, at) => part === parts[at])
  return [startsLike(earliest) ? earliest[index]! : first, startsLike(latest) ? latest[index]! : last]
}

/** Another value for one part. Those after it stay, as far as they can: the 31st becomes the last of a shorter month. */
export function turnPart(parts: DateParts, index: number, value: number, range: DateRange): DateParts {
  const turned = [...parts]
  turned[index] = value
  for (let next = index + 1; next < turned.length; next++) {
    const [first, last] = boundsOf(turned, next, range)
    turned[next] = Math.min(Math.max(turned[next]!, first), last)
  }
  return turned
}
