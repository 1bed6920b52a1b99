import type { Lottery } from '@/api/lottery'
import { readMoment, serverTimeText } from '@/utils/serverTime'

/** In the order of their codes. */
export const conditionLabels = ['点赞', '关注', '收藏']

/** What joining a giveaway takes. */
export function conditionText(codes: Lottery['conditionList'] | null | undefined) {
  const taken = (codes ?? []).map(Number)
  return conditionLabels.filter((_, code) => taken.includes(code)).join('、') || '无'
}

/** Prizes are drawn on the hour; a time that can't be read is shown as it came. */
export function drawTimeText(time: string | null | undefined) {
  if (!time) return '未设置'
  const date = readMoment(time)
  return date ? `${serverTimeText(date.getTime()).slice(0, 13)}:00` : time
}
