const two = (number: number) => String(number).padStart(2, '0')

/** "2026-08-01 09:30:00", local. */
export function dateTime(moment: number) {
  const date = new Date(moment)
  const day = [date.getFullYear(), two(date.getMonth() + 1), two(date.getDate())].join('-')
  return `${day} ${[date.getHours(), date.getMinutes(), date.getSeconds()].map(two).join(':')}`
}

/** The moment of a local "YYYY-MM-DD HH:mm:ss"; nothing for any other text. */
export function readDateTime(text: unknown) {
  const parts = /^(\d{4})-(\d\d)-(\d\d) (\d\d):(\d\d):(\d\d)$/.exec(String(text))?.slice(1).map(Number)
  if (!parts) return undefined
  const [year = 0, month = 0, day, hour, minute, second] = parts
  const moment = new Date(year, month - 1, day, hour, minute, second).getTime()
  return dateTime(moment) === text ? moment : undefined
}

/** How people say it under a comment: 刚刚, 5分钟前, 3小时前, 08-01 09:30. */
export function timeAgo(moment: number, now: number) {
  const minutes = Math.floor((now - moment) / 60_000)
  if (minutes < 1) return '刚刚'
  if (minutes < 60) return `${minutes}分钟前`
  if (minutes < 24 * 60) return `${Math.floor(minutes / 60)}小时前`
  return dateTime(moment).slice(5, 16)
}
