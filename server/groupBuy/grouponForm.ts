import type { GrouponSettings } from '../../src/api/groupon'
import { groupBuyState } from '../../src/utils/codes'
import { checkIntroduced, checkLocked, code, codeOrNone, listingReaders } from '../commerce/listingForm'
import { figure, orNone, readFields, Refusal, text, whole, type Readers } from '../core'
import { readDateTime } from '../core/time'
import type { GroupBuyRow } from './groupBuys'

function moment(value: unknown) {
  if (!value) return undefined
  const read = readDateTime(value)
  if (!read) throw new Refusal('日期格式错误')
  return read
}

/** Every field of the form has one: without it, what was typed would be dropped under "保存成功". */
const readers: Readers<GroupBuyRow> & Required<Readers<GrouponSettings>> = {
  ...listingReaders,
  type: code('拼团类型', 1),
  title: (value) => text(value, { name: '标题', least: 0, most: 20 }),
  detail: (value) => text(value, { name: '图文详情', least: 0, most: 100_000, asTyped: true }),
  startTime: moment,
  endTime: moment,
  groupChat: code('拼团群设置', 2),
  payType: (value) => whole(Number(value ?? 0), { name: '付款方式', most: 1 }),
  payPercent: codeOrNone('固定比例', 50, 1),
  preemptionType: code('优先购买设置', 3),
  preemptionTime: codeOrNone('优先购买时间', 30, 1),
  grouponMemberConfig: code('取消订单设置', 1),
  shipType: code('发货方式', 1),
  stockpileType: code('囤货限制', 2),
  stockpileLimit: codeOrNone('免费囤货天数', 9999),
  stockpilePrice: orNone((value) => figure(value, { name: '囤货费用', decimals: 2, most: 9999 })),
  adjustType: code('调价方式', 1),
  adjustStandard: codeOrNone('位次卡数量', 9999, 1),
}

export const readGroupon = (body: Record<string, unknown>) => readFields(body, readers)

export function checkComplete({ title, files, startTime, endTime }: Partial<GroupBuyRow>) {
  checkIntroduced({ title, files })
  if (startTime && endTime && endTime <= startTime) throw new Refusal('结束日期必须晚于开始日期，请重新修改')
}

/** Whoever opens it now would close it for good. */
export function checkEndAhead({ endTime }: Pick<GroupBuyRow, 'endTime'>, now: number) {
  if (endTime && endTime <= now) throw new Refusal('截团日期已过，请重新修改')
}

const locked: Partial<Record<keyof GroupBuyRow, string>> = {
  type: '拼团类型',
  paymentType: '收款方式',
  payTypeOne: '收款方式',
  payTypeTwo: '收款方式',
  payType: '付款方式',
  payPercent: '付款方式',
  stockpileType: '囤货限制',
  stockpileLimit: '囤货限制',
  stockpilePrice: '囤货限制',
  groupChat: '拼团群设置',
  adjustType: '排表位次',
  adjustStandard: '排表位次',
}

export function checkGrouponLocked(row: GroupBuyRow, changes: Partial<GroupBuyRow>) {
  checkLocked(row, changes, locked)
  if (row.status !== groupBuyState.waiting && 'startTime' in changes && changes.startTime !== row.startTime) {
    throw new Refusal('已经开团，不能修改开团日期')
  }
  if (row.status === groupBuyState.closed && 'endTime' in changes && changes.endTime !== row.endTime) {
    throw new Refusal('拼团已截团')
  }
}
