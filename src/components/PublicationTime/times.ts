import { twoDigits } from '@/utils/dates'
import { serverTimeText } from '@/utils/serverTime'

const notice = 10 * 60 * 1000
const dayLength = 24 * 60 * 60 * 1000

const range = (first: number, last: number) => Array.from({ length: last - first + 1 }, (_, index) => first + index)

export const earliestTime = (now = Date.now()) => now + notice

const hourOf = (moment: number) => Number(serverTimeText(moment).slice(11, 13))
const minuteOf = (moment: number) => Number(serverTimeText(moment).slice(14, 16))

/** "2026-12-23" and the six days after it. */
export const daysFrom = (earliest: number) =>
  range(0, 6).map((days) => serverTimeText(earliest + days * dayLength).slice(0, 10))

export const hoursOf = (earliest: number, day: number) => range(day ? 0 : hourOf(earliest), 23)

export const minutesOf = (earliest: number, day: number, hour: number) =>
  range(!day && hour === hourOf(earliest) ? minuteOf(earliest) : 0, 59)

export const dayLabel = (day: string) => `${day.slice(5, 7)}月${day.slice(8)}日`
export const clockLabel = twoDigits

/** As the server takes it: "YYYY-MM-DD HH:mm:00". */
export const timeText = (day: string, hour: number, minute: number) =>
  `${day} ${twoDigits(hour)}:${twoDigits(minute)}:00`
