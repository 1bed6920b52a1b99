import { updateGroupon, type GrouponForm } from '@/api/groupon'
import { introductionOf, withTagIds } from './startForm'
import { listingMistake } from '@/commerce/listings/listingMistake'

/** What can still be changed once people have ordered. */
export const editedOf = (record: GrouponForm) => ({
  ...introductionOf(record),
  grouponMemberConfig: Number(record.grouponMemberConfig ?? 0),
  preemptionType: Number(record.preemptionType ?? 0),
  preemptionTime: record.preemptionTime,
  // The platform ships nothing yet.
  shipType: 0,
})

export const editSettings = {
  pick: editedOf,
  update: (record: GrouponForm) => updateGroupon(withTagIds(record)),
  mistake: listingMistake,
  saved: '保存成功',
}
