import type { GrouponForm } from '@/api/groupon'
import { payeeOf } from '@/commerce/settings/payee'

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

/** Those of a price-adjusted one know a few fields more. */
export type GroupSettings = Pick<GrouponForm, (typeof fields)[number] | 'type' | 'adjustType' | 'adjustStandard'>

/** The settings of a record as the page starts from them: what was never chosen is the first choice. */
export const settingsOf = (record: GrouponForm): GroupSettings => ({
  ...(Object.fromEntries(fields.map((field) => [field, record[field]])) as GroupSettings),
  groupChat: record.groupChat || 0,
  ...payeeOf(record),
  payType: record.payType || 0,
  preemptionType: record.preemptionType || 0,
  grouponMemberConfig: record.grouponMemberConfig || 0,
  // The platform ships nothing yet.
  shipType: 0,
  stockpileType: record.stockpileType || 0,
})
