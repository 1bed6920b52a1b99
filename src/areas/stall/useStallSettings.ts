import { getOneBooth, publishBooth, updateBooth, type BoothForm } from '@/api/booth'
import type { Payee } from '@/api/payee'
import { toastTimeout } from '@/api/reasonText'
import { useRecordForm, type SentRecord } from '@/commerce/listings/useRecordForm'
import { payeeMistake, payeeOf, withNeededCodes } from '@/commerce/settings/payee'
import { useBusy } from '@/composables/useBusy'
import { toast } from '@/platform/messages'
import { openPage, usePage } from '@/platform/page'
import { stallState } from '@/utils/codes'
import type { Id } from '@/utils/sameId'

/** What the settings page decides; everything else of the record belongs to other pages. */
interface StallSettings extends Payee {
  giftType: number
}

/** The last page before a stall is published. */
export function useStallSettings(stallId: Id, openingChoice: number) {
  const { isOnTop } = usePage()
  const { form, state, reason, reload, send } = useRecordForm<StallSettings>(stallId, {
    pick: (record) => ({ ...payeeOf(record), giftType: Number(record.giftType ?? 0) }),
    read: async (id) => (await getOneBooth(id)).data,
  })
  const { busy, run } = useBusy()

  /**
   * Answers the saved draft; nothing when the stall has been published by now: its answer may have got lost, and a stall
   * that sells is no draft again.
   */
  const save = () =>
    send(async (record: SentRecord<StallSettings> & BoothForm) => {
      if (record.status !== stallState.draft) return undefined
      await updateBooth({ ...withNeededCodes(record), id: stallId })
      return record
    })

  async function openStall() {
    toast('发布成功')
    if (isOnTop()) await openPage('/pages/StallOrderdetails/index', { stallId })
  }

  const keep = () =>
    run(async () => {
      try {
        if (await save()) toast('保存成功')
        else await openStall()
      } catch (error) {
        toastTimeout(error)
      }
    })

  const publish = (agreed: boolean) =>
    run(async () => {
      const wrong = agreed ? payeeMistake(form.value!) : '请同意发布摆摊须知'
      if (wrong) return toast(wrong)
      try {
        const draft = await save()
        const opensNow = openingChoice === stallState.open && !draft?.openType
        if (draft) await publishBooth(stallId, opensNow ? 1 : 0)
      } catch (error) {
        return toastTimeout(error)
      }
      await openStall()
    })

  return { form, state, reason, reload, busy, keep, publish }
}
