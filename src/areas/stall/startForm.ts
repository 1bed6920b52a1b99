import { addBooth, selectDraftBooth, updateBooth } from '@/api/booth'
import { listingMistake } from '@/commerce/listings/listingMistake'
import type { ListingFormSettings } from '@/commerce/listings/useListingForm'
import type { SentRecord } from '@/commerce/listings/useRecordForm'
import { stallState } from '@/utils/codes'
import { introductionOf, readBoothForm, withTagIds, type StallIntroduction } from './stallForm'

interface StartForm extends StallIntroduction {
  type: number
  /**
   * Whether a stall that is opened by hand opens when it is published: a state that goes from page to page, while the
   * record stays a draft.
   */
  openingChoice: number
}

const draftOf = ({ openingChoice: _choice, ...record }: SentRecord<StartForm>) => ({
  ...withTagIds(record),
  status: stallState.draft,
})

async function save(record: SentRecord<StartForm>) {
  const { id } = record
  if (!id) return addBooth(draftOf(record))
  return { ...(await updateBooth({ ...draftOf(record), id })), data: id }
}

/** The first page of a stall; `type` is that of a new one. */
export const startFormSettings = (type = '0'): ListingFormSettings<StartForm> => ({
  pick: (record) => ({
    ...introductionOf(record),
    type: record.type ?? Number(type),
    openingChoice: record.openType ? stallState.draft : stallState.open,
  }),
  read: readBoothForm,
  create: save,
  update: save,
  draft: save,
  selectDrafts: selectDraftBooth,
  mistake: listingMistake,
  trustsSaved: true,
})
