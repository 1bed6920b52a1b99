import type { Lottery } from '@/api/lottery'

const conditions = ['点赞', '关注', '收藏']

/** What joining a giveaway takes. */
export function conditionText(codes: Lottery['conditionList'] | null | undefined) {
  const taken = (codes ?? []).map(Number)
  return conditions.filter((_, code) => taken.includes(code)).join('、') || '无'
}

const twoDigits = (value: number) => String(value).padStart(2, '0')

/** Prizes are drawn on the hour; a time that the phone can't read is shown as it came. */
export function drawTimeText(time: string | null | undefined) {
  if (!time) return '未设置'
  // Older web views on iOS read a date with a time only in the form with the "T".
  const date = new Date(time.replace(' ', 'T'))
  if (Number.isNaN(date.getTime())) return time
  const day = [date.getFullYear(), twoDigits(date.getMonth() + 1), twoDigits(date.getDate())].join('-')
  return `${day} ${twoDigits(date.getHours())}:00`
}
