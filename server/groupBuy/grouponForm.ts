import { groupBuyState } from '../../src/utils/codes'
import { figure, orNone, readFields, Refusal, text, whole, type Readers } from '../core'
import { readDateTime } from '../core/time'
import type { GroupBuyRow } from './groupBuys'

const code = (name: string, most: number) => (value: unknown) => whole(Number(value), { name, most })
const codeOrNone = (name: string, most: number, least = 0) =>
  orNone((value) => whole(Number(value), { name, least, most }))
const listOf = (value: unknown) => (Array.isArray(value) ? value : [])
const address = orNone((value) => text(value, { name: '收款码', most: 500 }))

function moment(value: unknown) {
  if (!value) return undefined
  const read = readDateTime(value)
  if (!read) throw new Refusal('日期格式错误')
  return read
}

const readers: Readers<GroupBuyRow> = {
  type: code('拼团类型', 1),
  title: (value) => text(value, { name: '标题', least: 0, most: 20 }),
  files: (value) => {
    const files = listOf(value).map((file) => text(file, { name: '图片', most: 500 }))
    if (files.length > 9) throw new Refusal('最多上传9张图片')
    return files
  },
  tagIds: (value) => {
    if (listOf(value).length > 5) throw new Refusal('标签最多选择 5 个')
    return listOf(value).map(Number)
  },
  notice: (value) => text(value, { name: '公告', least: 0, most: 2000, asTyped: true }),
  detail: (value) => text(value, { name: '图文详情', least: 0, most: 100_000, asTyped: true }),
  startTime: moment,
  endTime: moment,
  groupChat: code('拼团群设置', 2),
  paymentType: codeOrNone('收款方式', 1),
  payTypeOne: address,
  payTypeTwo: address,
  payType: (value) => whole(Number(value ?? 0), { name: '付款方式', most: 1 }),
  payPercent: codeOrNone('固定比例', 50, 1),
  preemptionType: code('优先购买设置', 3),
  preemptionTime: codeOrNone('优先购买时间', 30, 1),
  grouponMemberConfig: code('取消订单设置', 1),
  shipType: code('发货方式', 1),
  stockpileType: code('囤货限制', 2),
  stockpileLimit: codeOrNone('免费囤货天数', 9999),
  stockpilePrice: orNone((value) => figure(value, { name: '囤货费用', decimals: 2, most: 9999 })),
  giftType: code('满赠设置', 1),
  adjustType: code('调价方式', 1),
  adjustStandard: codeOrNone('位次卡数量', 9999, 1),
}

export const readGroupon = (body: Record<string, unknown>) => readFields(body, readers)

export function checkComplete({ title, files, startTime, endTime }: Partial<GroupBuyRow>) {
  if (!title) throw new Refusal('请填写标题')
  if (!files?.length) throw new Refusal('请上传至少一张图片')
  if (startTime && endTime && endTime <= startTime) throw new Refusal('结束日期必须晚于开始日期，请重新修改')
}

/** What buyers have counted on since the group-buy was published, and how a refusal calls it. */
const locked: Partial<Record<keyof GroupBuyRow, string>> = {
  type: '拼团类型',
  paymentType: '收款方式',
  payType: '付款方式',
  payPercent: '付款方式',
  stockpileType: '囤货限制',
  stockpileLimit: '囤货限制',
  stockpilePrice: '囤货限制',
}

/** Says no to a change that would not hold, instead of dropping it under "保存成功". */
export function checkLocked(row: GroupBuyRow, changes: Partial<GroupBuyRow>) {
  const differs = (field: keyof GroupBuyRow) => field in changes && (changes[field] ?? null) !== (row[field] ?? null)
  const field = (Object.keys(locked) as (keyof GroupBuyRow)[]).find(differs)
  if (field) throw new Refusal(`发布拼团后不允许修改${locked[field]}`)
  if (row.status !== groupBuyState.waiting && differs('startTime')) throw new Refusal('已经开团，不能修改开团日期')
}
