import type { Payee } from '@/api/payee'
import { useRecordForm, type RecordFormSettings, type SentRecord } from '@/commerce/listings/useRecordForm'
import { useBusy } from '@/composables/useBusy'
import { toast } from '@/platform/messages'
import type { Id } from '@/utils/sameId'
import { withNeededCodes } from './payee'
import { useOpening } from './useOpening'

type Saved<Form extends object> = SentRecord<Form> & { id: Id }

interface ShopSettings<Form extends Payee> extends RecordFormSettings<Form> {
  isDraft: (record: Partial<Form>) => boolean
  update: (record: Saved<Form>) => Promise<unknown>
  /** Saves the draft of somebody who leaves it at that; where it is missing, `update` does. */
  keep?: (record: Saved<Form>) => Promise<unknown>
  publish: (record: Saved<Form>) => Promise<unknown>
  /** Why it can't be published yet, in words. */
  mistake: (form: Form) => string
  /** What it is called: "店铺". */
  word: string
  /** Shows the shop as its buyers see it. */
  open: () => Promise<unknown>
  /** After the draft has been kept. */
  leave?: () => Promise<unknown>
}

/** The last page before a stall or a store is published. Group-buys have their own: `useGroupSettings`. */
export function useShopSettings<Form extends Payee>(id: Id, settings: ShopSettings<Form>) {
  const { form, state, reason, reload, hasUnsaved, send } = useRecordForm<Form>(id, settings)
  const { busy, run } = useBusy()

  /** Answers the saved draft. A shop that sells is no draft again, and its answer may have got lost. */
  const save = (call = settings.update) =>
    send(async (sent) => {
      if (!settings.isDraft(sent)) throw new Error('Published by now')
      const record = withNeededCodes({ ...sent, id })
      await call(record)
      return record
    })

  const { opened, failed } = useOpening({
    word: settings.word,
    hasUnsaved,
    isDraft: async () => settings.isDraft(await settings.read(id)),
    open: settings.open,
  })

  const keep = () =>
    run(async () => {
      try {
        await save(settings.keep)
      } catch (error) {
        return failed(error)
      }
      toast('保存成功')
      await settings.leave?.()
    })

  const publish = () =>
    run(async () => {
      const wrong = settings.mistake(form.value as Form)
      if (wrong) return toast(wrong)
      try {
        await settings.publish(await save())
      } catch (error) {
        return failed(error)
      }
      await opened()
    })

  return { form, state, reason, reload, busy, keep, publish }
}
