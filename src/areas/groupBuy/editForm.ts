import { updateGroupon, type GrouponForm } from '@/api/groupon'
import { listingMistake } from '@/commerce/listings/listingMistake'
import { introductionOf, readGrouponForm, withTagIds } from './grouponForm'

/** What can still be changed once people have ordered. */
const editedOf = (record: GrouponForm) => ({
  ...introductionOf(record),
  grouponMemberConfig: record.grouponMemberConfig || 0,
  preemptionType: record.preemptionType || 0,
  preemptionTime: record.preemptionTime,
  // The platform ships nothing yet.
  shipType: 0,
})

/** A group-buy that has been published. */
export const editFormSettings = {
  read: readGrouponForm,
  pick: editedOf,
  update: (record: GrouponForm) => updateGroupon(withTagIds(record)),
  mistake: listingMistake,
  saved: '保存成功',
}
