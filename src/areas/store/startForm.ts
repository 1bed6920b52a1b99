import {
  insertPersonalStore,
  saveDraftPersonalStore,
  selectDraftPersonalStore,
  updatePersonalStore,
} from '@/api/personalStore'
import type { ListingFormSettings } from '@/commerce/listings/useListingForm'
import type { SentRecord } from '@/commerce/listings/useRecordForm'
import { introductionMistake, introductionOf, readStoreForm, withIds, type StoreIntroduction } from './storeForm'

/** The server takes the pictures of this form under a name of their own. */
const sent = ({ files, ...record }: SentRecord<StoreIntroduction>) => ({ ...withIds(record), shopPics: files })

/** The first page of a store. */
export const startFormSettings: ListingFormSettings<StoreIntroduction> = {
  pick: introductionOf,
  read: readStoreForm,
  create: (form) => insertPersonalStore(sent(form)),
  update: (record) => updatePersonalStore({ ...sent(record), id: record.id }),
  draft: (record) => saveDraftPersonalStore(sent(record)),
  selectDrafts: selectDraftPersonalStore,
  mistake: introductionMistake,
}
