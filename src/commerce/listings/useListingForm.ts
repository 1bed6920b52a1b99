import type { PageQuery } from '@/api/paging'
import { isOutage, toastTimeout } from '@/api/reasonText'
import type { ApiResponse } from '@/api/request'
import { useBusy } from '@/composables/useBusy'
import { useBackConfirm } from '@/hooks/useBackConfirm'
import { createQueue } from '@/platform/createQueue'
import { toast } from '@/platform/messages'
import { usePage } from '@/platform/page'
import type { Id } from '@/utils/sameId'
import { pictureOf, type ListedItem } from './listedItem'
import { useRecordForm, type RecordFormSettings, type SentRecord } from './useRecordForm'

export interface ListingFormSettings<Form extends object> extends RecordFormSettings<Form> {
  /** Answers the id. */
  create: (record: SentRecord<Form>) => Promise<ApiResponse<Id>>
  update: (record: Form & { id: Id }) => Promise<unknown>
  /** Creates or saves a draft; answers its id. */
  draft: (record: SentRecord<Form>) => Promise<ApiResponse<Id>>
  /** The newest first. */
  selectDrafts: (page: PageQuery) => Promise<ApiResponse<(ListedItem & { id: Id })[]>>
  /** What is missing before the next step, in words. */
  mistake: (form: Form) => string
  /** What has been saved here and not been changed since is left without a question. */
  trustsSaved?: boolean
}

/** The first form of a group-buy, a stall or a store: a new one, a copy, or a draft to go on with. */
export function useListingForm<Form extends { files: string[] }>(
  firstId: Id | undefined,
  settings: ListingFormSettings<Form>,
) {
  const { isOnTop } = usePage()
  const { form, state, reason, reload, hasUnsaved, send, sending, id, setId, takeOver } = useRecordForm(
    firstId,
    settings,
  )
  let hasSaved = false

  const { busy, run } = useBusy()

  /** One save after the other: who goes back in the middle of the first and saves again would make a second draft. */
  const inTurn = createQueue()

  type Draft = ListedItem & { id: Id }
  const newestDrafts = async (size = 10) => (await settings.selectDrafts({ page: 1, size })).data ?? []

  /** Knows a new record that left without an answer: it may be among the drafts all the same. */
  let unanswered: ((draft: Draft) => boolean) | undefined

  /** No two uploads have the same address, so its picture tells which draft it is. Without one it is new there. */
  async function markOf([picture]: readonly string[]) {
    if (picture) return (draft: Draft) => pictureOf(draft) === picture
    // More than are looked through later: where some are deleted, older ones move up.
    const known = new Set((await newestDrafts(100)).map(({ id }) => String(id)))
    return (draft: Draft) => !known.has(String(draft.id))
  }

  async function findUnanswered(isIt: (draft: Draft) => boolean) {
    const found = (await newestDrafts()).find(isIt)
    if (found) await takeOver(found.id)
    unanswered = undefined
  }

  async function saveNow(sendIt: () => Promise<unknown>) {
    if (unanswered) await findUnanswered(unanswered)
    const isIt = id() ? undefined : await markOf(form.value!.files)
    try {
      await sendIt()
    } catch (error) {
      if (isOutage(error)) unanswered = isIt
      throw error
    }
  }
  const save = (sendIt: () => Promise<unknown>) => sending.run(() => inTurn(() => saveNow(sendIt)))

  /** Saves and goes on: `open` shows the next page, above this one. */
  const goOn = (open: (id: Id) => Promise<unknown>) =>
    run(async () => {
      const wrong = settings.mistake(form.value!)
      if (wrong) return toast(wrong)
      try {
        await save(async () => {
          if (id()) await send((record) => settings.update(record as Form & { id: Id }))
          else setId((await send(settings.create)).data)
        })
      } catch (error) {
        return toastTimeout(error)
      }
      hasSaved = true
      if (isOnTop()) await open(id()!)
    })

  async function saveDraft() {
    try {
      await save(async () => setId((await send(settings.draft)).data))
    } catch (error) {
      toastTimeout(error, '保存失败')
      throw error
    }
    hasSaved = true
    toast('保存成功')
  }

  const isLeftInPeace = () => settings.trustsSaved && hasSaved && !hasUnsaved()
  const { doBack } = useBackConfirm({
    enable: () => Boolean(form.value) && !isLeftInPeace(),
    content: '是否保存草稿文件',
    cancelText: '不保存',
    confirmText: '保存',
    onConfirm: saveDraft,
    sending,
  })

  /** Saves a draft and leaves. */
  const keep = () => run(() => saveDraft().then(doBack, () => undefined))

  return { form, state, reason, reload, busy, goOn, keep }
}
