import { dateText, readDate } from '@/utils/dates'

/** An activity ends at most three months after its start; a day that the month lacks runs on into the next one. */
export function lastEndFor(start: string) {
  const day = readDate(start)
  if (!day) return ''
  return dateText(new Date(day.getFullYear(), day.getMonth() + 3, day.getDate()))
}
