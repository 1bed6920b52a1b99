// The town lives by Beijing time, like the phones of its people, wherever this program runs.
const ahead = 8 * 3600_000

/** "2026-08-01 09:30:00". */
export const dateTime = (moment: number) => new Date(moment + ahead).toISOString().slice(0, 19).replace('T', ' ')

/** As it comes back from whoever has read it. */
export const wholeSecond = (moment: number) => Math.floor(moment / 1000) * 1000

/** "2026-08-01". */
export const dayOf = (moment: number) => dateTime(moment).slice(0, 10)

/** The moment of a "YYYY-MM-DD HH:mm:ss"; nothing for any other text. */
export function readDateTime(text: unknown) {
  if (!/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/.test(String(text))) return undefined
  const moment = Date.parse(`${String(text).replace(' ', 'T')}+08:00`)
  // "02-30" names no day, yet some of its kind are read as the next month's.
  return !Number.isNaN(moment) && dateTime(moment) === text ? moment : undefined
}

/** How people say it under a comment: 刚刚, 5分钟前, 3小时前, 08-01 09:30; with the year where that is another one. */
export function timeAgo(moment: number, now: number) {
  const minutes = Math.floor((now - moment) / 60_000)
  if (minutes < 1) return '刚刚'
  if (minutes < 60) return `${minutes}分钟前`
  if (minutes < 24 * 60) return `${Math.floor(minutes / 60)}小时前`
  const time = dateTime(moment).slice(0, 16)
  return time.slice(0, 4) === dateTime(now).slice(0, 4) ? time.slice(5) : time
}
