import { toastTimeout } from '@/api/reasonText'
import { useBackSoon } from '@/composables/useBackSoon'
import { useBusy } from '@/composables/useBusy'
import { useUnsavedConfirm } from '@/hooks/useUnsavedConfirm'
import { toast } from '@/platform/messages'
import type { Id } from '@/utils/sameId'
import { useRecordForm, type RecordFormSettings, type SentRecord } from './useRecordForm'

export interface ListingEditSettings<Form extends object> extends RecordFormSettings<Form> {
  update: (record: SentRecord<Form> & { id: Id }) => Promise<unknown>
  /** What won't do, in words. */
  mistake: (form: Form) => string
  saved: string
  /** How long the page stays to have that read. */
  staysFor?: number
}

/** The introduction of something that is on sale already: saved as it stands, or not at all. */
export function useListingEdit<Form extends object>(listingId: Id, settings: ListingEditSettings<Form>) {
  const { form, state, reason, reload, hasUnsaved, send, sending } = useRecordForm(listingId, settings)
  useUnsavedConfirm(hasUnsaved, sending)
  const { busy, run } = useBusy()
  const backSoon = useBackSoon()

  const save = () =>
    run(async () => {
      const wrong = settings.mistake(form.value!)
      if (wrong) return toast(wrong)
      try {
        await send((record) => settings.update({ ...record, id: listingId }))
      } catch (error) {
        return toastTimeout(error)
      }
      toast(settings.saved)
      await backSoon(settings.staysFor ?? 0)
    })

  return { form, state, reason, reload, busy, save }
}
