import type { GrouponForm } from '@/api/groupon'
import { collection } from '@/utils/codes'

/** What the settings page decides; everything else of the record belongs to other pages. */
const fields = [
  'groupChat',
  'paymentType',
  'payTypeOne',
  'payTypeTwo',
  'payType',
  'payPercent',
  'preemptionType',
  'preemptionTime',
  'grouponMemberConfig',
  'shipType',
  'stockpileType',
  'stockpileLimit',
  'stockpilePrice',
  'giftType',
] as const satisfies (keyof GrouponForm)[]

export type GroupSettings = Pick<GrouponForm, (typeof fields)[number]>

/** The settings of a record as the page starts from them: what was never chosen is the first choice. */
export const settingsOf = (record: GrouponForm): GroupSettings => ({
  ...(Object.fromEntries(fields.map((field) => [field, record[field]])) as GroupSettings),
  groupChat: Number(record.groupChat ?? 0),
  // An empty text is no choice either.
  paymentType: [record.paymentType ?? ''].filter((type) => String(type) !== '').map(Number)[0],
  payType: Number(record.payType ?? 0),
  preemptionType: Number(record.preemptionType ?? 0),
  grouponMemberConfig: Number(record.grouponMemberConfig ?? 0),
  // The platform ships nothing yet.
  shipType: 0,
  stockpileType: Number(record.stockpileType ?? 0),
})

/** Where the platform collects, the leader's own codes are nobody's business. */
export const withNeededCodes = (form: GrouponForm): GrouponForm =>
  form.paymentType === collection.platform ? { ...form, payTypeOne: null, payTypeTwo: null } : form

/** Why it can't be published yet. */
export function publishMistake({ paymentType, payTypeOne, payTypeTwo }: GroupSettings) {
  if (paymentType !== collection.ownCodes && paymentType !== collection.platform) return '请选择收款方式'
  return paymentType === collection.ownCodes && !payTypeOne && !payTypeTwo ? '请至少上传一张收款码' : ''
}
