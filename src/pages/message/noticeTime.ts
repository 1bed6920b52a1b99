import { dateText, dateTimeText } from '@/utils/dates'
import { readMoment } from '@/utils/serverTime'

const minute = 60_000
const hour = 60 * minute

/** "刚刚", "5分钟前", "09:41" today, else "2026-12-23". */
export function formatNoticeTime(value: number | string | null | undefined, now = Date.now()) {
  const date = readMoment(value)
  if (!date) return ''
  const age = now - date.getTime()
  if (age >= 0 && age < minute) return '刚刚'
  if (age >= 0 && age < hour) return `${Math.floor(age / minute)}分钟前`
  const day = dateText(date)
  return day === dateText(new Date(now)) ? dateTimeText(date).slice(11, 16) : day
}
