import { ref } from 'vue'
import { toastTimeout } from '@/api/reasonText'
import type { ApiResponse } from '@/api/request'
import { useBusy } from '@/composables/useBusy'
import { useRecord } from '@/composables/useRecord'
import { useBackConfirm } from '@/hooks/useBackConfirm'
import { toast } from '@/platform/messages'
import { usePage } from '@/platform/page'
import { changedFields, copyOf } from '@/utils/changedFields'
import type { Id } from '@/utils/sameId'

export interface ListingFormSettings<Form extends object> {
  /** What is written here; the rest of the record belongs to later pages. */
  pick: (record: Partial<Form>) => Form
  read: (id: Id) => Promise<Partial<Form>>
  create: (form: Form) => Promise<ApiResponse<Id>>
  update: (record: Partial<Form> & { id: Id }) => Promise<unknown>
  /** Creates or saves a draft; answers its id. */
  draft: (record: Partial<Form> & { id?: Id }) => Promise<ApiResponse<Id>>
  /** What is missing before the next step, in words. */
  mistake: (form: Form) => string
}

/** The first form of a group-buy, a stall or a store: a new one, a copy, or a draft to go on with. */
export function useListingForm<Form extends object>(firstId: Id | undefined, settings: ListingFormSettings<Form>) {
  const { isOnTop } = usePage()
  const form = ref<Form>()
  let id = firstId
  /** What the server has of it. */
  let saved: Form

  const { state, reason, reload } = useRecord(async () => {
    const record = id ? await settings.read(id) : {}
    if (!form.value) {
      form.value = settings.pick(record) as never
      saved = copyOf(form.value as Form)
    }
    return { data: form.value } as ApiResponse<Form | undefined>
  })

  /** Later pages and other phones have saved more of it meanwhile: what was changed here is laid over what is there by now. */
  async function send<Answer>(call: (record: Partial<Form> & { id?: Id }) => Promise<Answer>) {
    const record = id && { ...(await settings.read(id)), id }
    const sent = copyOf(form.value as Form)
    const answer = await call(record ? { ...record, ...changedFields(sent, saved) } : sent)
    saved = sent
    return answer
  }

  const { busy, run } = useBusy()

  /** Saves and goes on: `open` shows the next page, above this one. */
  const goOn = (open: (id: Id) => Promise<unknown>) =>
    run(async () => {
      const wrong = settings.mistake(form.value as Form)
      if (wrong) return toast(wrong)
      try {
        if (id) await send((record) => settings.update(record as typeof record & { id: Id }))
        else id = (await send((record) => settings.create(record as Form))).data
      } catch (error) {
        return toastTimeout(error)
      }
      if (isOnTop()) await open(id)
    })

  async function saveDraft() {
    try {
      id = (await send(settings.draft)).data
    } catch (error) {
      toastTimeout(error, '保存失败')
      throw error
    }
    toast('保存成功')
  }

  const { doBack } = useBackConfirm({
    enable: () => Boolean(form.value),
    content: '是否保存草稿文件',
    cancelText: '不保存',
    confirmText: '保存',
    onConfirm: saveDraft,
  })

  /** Saves a draft and leaves. */
  const keep = () => run(() => saveDraft().then(doBack, () => undefined))

  return { form, state, reason, reload, busy, goOn, keep }
}
