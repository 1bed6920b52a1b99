import { formatChatDateTime } from '@/utils/chatStorge'
import { readDate } from '@/utils/validate'

const minute = 60_000
const hour = 60 * minute

/** Numbers below this are seconds. */
const firstMilliseconds = 1e12

/** "刚刚", "5分钟前", "09:41" today, else "2026-12-23". */
export function formatNoticeTime(value: number | string | null | undefined, now = Date.now()) {
  const number = Number(value)
  const date = readDate(number > 0 ? (number < firstMilliseconds ? number * 1000 : number) : value)
  if (!date || number === 0) return ''
  const age = now - date.getTime()
  if (age >= 0 && age < minute) return '刚刚'
  if (age >= 0 && age < hour) return `${Math.floor(age / minute)}分钟前`
  const [day = '', time = ''] = formatChatDateTime(date.getTime()).split(' ')
  return formatChatDateTime(now).startsWith(day) ? time.slice(0, 5) : day
}
