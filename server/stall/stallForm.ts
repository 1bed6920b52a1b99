import type { BoothSettings } from '../../src/api/booth'
import { stallState } from '../../src/utils/codes'
import { checkIntroduced, checkLocked, code, listingReaders } from '../commerce/listingForm'
import { orNone, readFields, Refusal, text, type Readers } from '../core'
import { dateTime, readDateTime } from '../core/time'
import type { StallRow } from './stalls'

const clockTime = (value: unknown) => {
  const moment = readDateTime(value)
  if (!moment) throw new Refusal('时间格式错误')
  return dateTime(moment)
}

/** Every field of the form has one: without it, what was typed would be dropped under "保存成功". */
const readers: Readers<StallRow> & Required<Readers<BoothSettings>> = {
  ...listingReaders,
  type: code('摊位类型', 2),
  title: (value) => text(value, { name: '摊位名称', least: 0, most: 100 }),
  openType: code('开摊方式', 1),
  openTime: orNone(clockTime),
  closeTime: orNone(clockTime),
}

export const readStall = (body: Record<string, unknown>) => readFields(body, readers)

/** Hour and minute, in a form that compares. */
const hourOf = (time: string) => time.slice(11)

/** A stall that is to be seen by buyers. */
export function checkComplete({ title, files, openType, openTime, closeTime }: Partial<StallRow>) {
  checkIntroduced({ title, files })
  if (openType !== 1) return
  if (!openTime || !closeTime) throw new Refusal('请设置开摊时间和收摊时间')
  if (hourOf(openTime) >= hourOf(closeTime)) throw new Refusal('开摊时间不能晚于收摊时间')
}

const locked: Partial<Record<keyof StallRow, string>> = {
  type: '摊位类型',
  openType: '开摊方式',
  paymentType: '收款方式',
  payTypeOne: '收款码',
  payTypeTwo: '收款码',
}

/** What has been published is changed for buyers, too, from this moment on. */
export function changePublished(stall: StallRow, changes: Partial<StallRow>) {
  checkLocked(stall, changes, locked)
  checkComplete({ ...stall, ...changes })
}

export const isDraft = ({ status }: StallRow) => status === stallState.draft

/** Neither a draft nor deleted. */
export const isShown = (stall: StallRow) => !isDraft(stall) && !stall.isRemoved
