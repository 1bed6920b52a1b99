/*
 * Gives the stall kinds open, scan and queue their Chinese labels.
 */
import { stallKind } from '@/utils/codes'

export const kindNames: Record<number, string> = {
  [stallKind.open]: '普通摊位',
  [stallKind.scan]: '扫码下单摊位',
  [stallKind.queue]: '动态码下单摊位',
}
