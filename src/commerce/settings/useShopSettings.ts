import type { Payee } from '@/api/payee'
import { toastTimeout } from '@/api/reasonText'
import { useRecordForm, type RecordFormSettings, type SentRecord } from '@/commerce/listings/useRecordForm'
import { useBusy } from '@/composables/useBusy'
import { toast } from '@/platform/messages'
import { usePage } from '@/platform/page'
import type { Id } from '@/utils/sameId'
import { withNeededCodes } from './payee'

type Saved<Form extends object> = SentRecord<Form> & { id: Id }

interface ShopSettings<Form extends Payee> extends RecordFormSettings<Form> {
  isDraft: (record: Partial<Form>) => boolean
  update: (record: Saved<Form>) => Promise<unknown>
  /** Saves the draft of somebody who leaves it at that; where it is missing, `update` does. */
  keep?: (record: Saved<Form>) => Promise<unknown>
  publish: (record: Saved<Form>) => Promise<unknown>
  /** Why it can't be published yet, in words. */
  mistake: (form: Form) => string
  /** Shows the shop as its buyers see it. */
  open: () => Promise<unknown>
  /** After the draft has been kept. */
  leave?: () => Promise<unknown>
}

/** The last page before a shop is published. */
export function useShopSettings<Form extends Payee>(id: Id, settings: ShopSettings<Form>) {
  const { isOnTop } = usePage()
  const { form, state, reason, reload, send } = useRecordForm<Form>(id, settings)
  const { busy, run } = useBusy()

  /**
   * Answers the saved draft; nothing when the shop has been published by now: its answer may have got lost, and a shop
   * that sells is no draft again.
   */
  const save = (call = settings.update) =>
    send(async (sent) => {
      if (!settings.isDraft(sent)) return undefined
      const record = withNeededCodes({ ...sent, id })
      await call(record)
      return record
    })

  const isPublished = () =>
    settings.read(id).then(
      (record) => !settings.isDraft(record),
      () => false,
    )

  async function open() {
    toast('发布成功')
    if (isOnTop()) await settings.open()
  }

  const keep = () =>
    run(async () => {
      try {
        if (!(await save(settings.keep))) return await open()
      } catch (error) {
        return toastTimeout(error)
      }
      toast('保存成功')
      await settings.leave?.()
    })

  const publish = () =>
    run(async () => {
      const wrong = settings.mistake(form.value as Form)
      if (wrong) return toast(wrong)
      try {
        const draft = await save()
        if (draft) await settings.publish(draft)
      } catch (error) {
        if (!(await isPublished())) return toastTimeout(error)
      }
      await open()
    })

  return { form, state, reason, reload, busy, keep, publish }
}
