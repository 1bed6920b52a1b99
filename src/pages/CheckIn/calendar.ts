import { twoDigits } from '@/utils/dates'
import { serverTimeText } from '@/utils/serverTime'

export interface CheckInCalendarCell {
  day: number
  /** "2026-12-23". */
  date: string
  checked: boolean
  /** Unsigned and over: a card can make up for it. */
  missed: boolean
  today: boolean
}

/** The month of a day, from "2026-12-23", with as many empty cells ahead as put the 1st under its weekday. */
export function monthCells(today: string, signDay: string | null | undefined) {
  const [year = 0, month = 0, now = 0] = today.split('-').map(Number)
  const mondayFirst = (new Date(Date.UTC(year, month - 1, 1)).getUTCDay() + 6) % 7
  const length = new Date(Date.UTC(year, month, 0)).getUTCDate()
  const days = Array.from({ length }, (_, index): CheckInCalendarCell => {
    const day = index + 1
    return {
      day,
      date: `${today.slice(0, 8)}${twoDigits(day)}`,
      today: day === now,
      checked: signDay?.[index] === '1',
      missed: signDay?.[index] === '0' && day < now,
    }
  })
  return { leadCells: mondayFirst, days }
}

/** The server's day: on a phone in Tokyo it is still yesterday for an hour after midnight. */
export const serverToday = () => serverTimeText(Date.now()).slice(0, 10)
