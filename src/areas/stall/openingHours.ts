import { twoDigits } from '@/utils/dates'
import { serverTimeText } from '@/utils/serverTime'

/** Hour and minute of a stall's daily opening or closing time. */
export interface Hour {
  hour: number
  minute: number
}

export const usualHours = { open: '08:00', close: '20:00' }

export const hourText = ({ hour, minute }: Hour) => `${twoDigits(hour)}:${twoDigits(minute)}`

/** Of a server time only hour and minute count. */
export function readHour(time: string | null | undefined, usual: string): Hour {
  const [hour = 0, minute = 0] = (time?.split(' ')[1] || usual).split(':').map(Number)
  return { hour, minute }
}

/** As the server keeps it: with the day on which it was set. */
export const todayAt = (hour: Hour) => `${serverTimeText(Date.now()).slice(0, 10)} ${hourText(hour)}:00`

const minutes = ({ hour, minute }: Hour) => hour * 60 + minute

/** A stall opens before it closes, on the same day. */
export const isBefore = (a: Hour, b: Hour) => minutes(a) < minutes(b)
