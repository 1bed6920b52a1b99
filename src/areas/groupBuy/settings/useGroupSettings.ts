import { ref } from 'vue'
import { draftGroupon, publishGroupon, updateGroupon } from '@/api/groupon'
import { toastTimeout } from '@/api/reasonText'
import type { ApiResponse } from '@/api/request'
import { useBackSoon } from '@/composables/useBackSoon'
import { useBusy } from '@/composables/useBusy'
import { useRecord } from '@/composables/useRecord'
import { useBackConfirm } from '@/hooks/useBackConfirm'
import { toast } from '@/platform/messages'
import { relaunch, usePage } from '@/platform/page'
import { changedFields, copyOf } from '@/utils/changedFields'
import type { Id } from '@/utils/sameId'
import { readGrouponForm } from '../grouponForm'
import { publishMistake, settingsOf, withNeededCodes, type GroupSettings } from './groupSettings'

/** Pages of the way to a group-buy: the kind, the form, the goods, the settings. */
const creationPages = 4

/** The last page before a group-buy is published. */
export function useGroupSettings(id: Id) {
  const { isOnTop } = usePage()
  const form = ref<GroupSettings>()
  /** What the server has of it. */
  const saved = ref<GroupSettings>()
  const { state, reason, reload } = useRecord(async () => {
    form.value ??= settingsOf(await readGrouponForm(id))
    saved.value ??= copyOf(form.value)
    return { data: form.value } as ApiResponse<GroupSettings>
  })

  const changes = () => (form.value && saved.value ? changedFields(form.value, saved.value) : {})

  async function save(call: typeof draftGroupon | typeof updateGroupon) {
    // Pictures, words and dates may have been changed on the pages beneath, anything on another phone.
    const record = await readGrouponForm(id)
    const sent = copyOf(form.value!)
    await call(withNeededCodes({ ...record, ...settingsOf(record), ...changes() }))
    saved.value = sent
  }

  const { busy, run } = useBusy()
  const backSoon = useBackSoon()

  async function saveDraft() {
    try {
      await save(draftGroupon)
    } catch (error) {
      toastTimeout(error)
      throw error
    }
    toast('保存成功')
  }

  // Whoever only wants to look at the goods again would find every choice gone.
  useBackConfirm({
    // The gift is saved by its own popup.
    enable: () => Object.keys(changes()).some((field) => field !== 'giftType'),
    content: '是否保存草稿文件',
    cancelText: '不保存',
    confirmText: '保存',
    onConfirm: saveDraft,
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
      const wrong = agreed ? publishMistake(form.value!) : '请同意拼团群设置协议'
      if (wrong) return toast(wrong)
      try {
        await save(updateGroupon)
        await publishGroupon(id)
      } catch (error) {
        return toastTimeout(error)
      }
      toast('发布成功')
      if (isOnTop()) await relaunch('/pages/GroupOrderdetails/index', { groupId: id })
    })

  return { form, state, reason, reload, busy, keep, publish }
}
