import { draftGroupon, publishGroupon, updateGroupon } from '@/api/groupon'
import { isOutage, toastTimeout } from '@/api/reasonText'
import { useRecordForm } from '@/commerce/listings/useRecordForm'
import { payeeMistake, withNeededCodes } from '@/commerce/settings/payee'
import { useOpening } from '@/commerce/settings/useOpening'
import { useBackSoon } from '@/composables/useBackSoon'
import { useBusy } from '@/composables/useBusy'
import { useBackConfirm } from '@/hooks/useBackConfirm'
import { toast } from '@/platform/messages'
import { relaunch } from '@/platform/page'
import type { Id } from '@/utils/sameId'
import { readGrouponForm } from '../grouponForm'
import { isDraft } from '../isDraft'
import { settingsOf, type GroupSettings } from './groupSettings'

/** Pages of the way to a group-buy: the kind, the form, the goods, the settings. */
const creationPages = 4

/**
 * The last page before a group-buy is published. `pick`: what is chosen there, with its defaults. Stalls and stores have
 * `useShopSettings`: only here is somebody who leaves asked whether to save, so what changes for all belongs in both.
 */
export function useGroupSettings(id: Id | undefined, pick = settingsOf) {
  const { form, state, reason, reload, hasUnsaved, send, sending } = useRecordForm<GroupSettings>(id, {
    pick,
    read: readGrouponForm,
  })
  const save = (call: typeof draftGroupon | typeof updateGroupon) => send((record) => call(withNeededCodes(record)))

  const { busy, run } = useBusy()
  const backSoon = useBackSoon()

  const { opened, failed } = useOpening({
    word: '拼团',
    hasUnsaved,
    isDraft: () => isDraft(id!),
    open: () => relaunch('/pages/GroupOrderdetails/index', { groupId: id! }),
  })

  async function saveDraft() {
    try {
      await save(draftGroupon)
    } catch (error) {
      // Who leaves waits for this page: it asks nothing more of a server that doesn't answer.
      if (isOutage(error)) toastTimeout(error)
      else await failed(error)
      throw error
    }
    toast('保存成功')
  }

  // Whoever only wants to look at the goods again would find every choice gone.
  useBackConfirm({
    enable: hasUnsaved,
    content: '是否保存草稿文件',
    cancelText: '不保存',
    confirmText: '保存',
    onConfirm: saveDraft,
    sending,
  })

  const keep = () =>
    run(async () => {
      try {
        await saveDraft()
      } catch {
        return
      }
      await backSoon(1000, creationPages)
    })

  const publish = (agreed: boolean) =>
    run(async () => {
      const wrong = agreed ? payeeMistake(form.value!) : '请同意拼团群设置协议'
      if (wrong) return toast(wrong)
      try {
        await save(updateGroupon)
        await publishGroupon(id!)
      } catch (error) {
        return failed(error)
      }
      await opened()
    })

  return { form, state, reason, reload, busy, keep, publish }
}
