import { updateBooth } from '@/api/booth'
import type { ListingEditSettings } from '@/commerce/listings/useListingEdit'
import { listingMistake } from '@/commerce/listings/listingMistake'
import { introductionOf, readBoothForm, withTagIds, type StallIntroduction } from './stallForm'

interface EditForm extends StallIntroduction {
  giftType: number
}

/** A stall that has been published. */
export const editFormSettings: ListingEditSettings<EditForm> = {
  read: readBoothForm,
  pick: (record) => ({ ...introductionOf(record), giftType: record.giftType || 0 }),
  update: (record) => updateBooth(withTagIds(record)),
  mistake: listingMistake,
  saved: '编辑已保存',
  staysFor: 1000,
}
