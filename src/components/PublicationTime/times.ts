import { dateText, twoDigits } from '@/utils/dates'

const notice = 10 * 60 * 1000
const dayLength = 24 * 60 * 60 * 1000

const range = (first: number, last: number) => Array.from({ length: last - first + 1 }, (_, index) => first + index)

export const earliestTime = (now = Date.now()) => new Date(now + notice)

export const daysFrom = (earliest: Date) => range(0, 6).map((days) => new Date(earliest.getTime() + days * dayLength))

export const hoursOf = (earliest: Date, day: number) => range(day ? 0 : earliest.getHours(), 23)

export const minutesOf = (earliest: Date, day: number, hour: number) =>
  range(!day && hour === earliest.getHours() ? earliest.getMinutes() : 0, 59)

export const dayLabel = (day: Date) => `${twoDigits(day.getMonth() + 1)}月${twoDigits(day.getDate())}日`
export const clockLabel = twoDigits

/** Local time, as the server takes it: "YYYY-MM-DD HH:mm:00". */
export const timeText = (day: Date, hour: number, minute: number) =>
  `${dateText(day)} ${twoDigits(hour)}:${twoDigits(minute)}:00`
