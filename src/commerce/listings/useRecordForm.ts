import { ref, type Ref } from 'vue'
import type { ApiResponse } from '@/api/request'
import { useKeptWriting } from '@/composables/useKeptWriting'
import { useRecord } from '@/composables/useRecord'
import { usePage } from '@/platform/page'
import { changedFields, copyOf } from '@/utils/changedFields'
import type { Id } from '@/utils/sameId'

export interface RecordFormSettings<Form extends object> {
  /** What is written here, with its defaults; the rest of the record belongs to other pages. */
  pick: (record: Partial<Form>) => Form
  read: (id: Id) => Promise<Partial<Form>>
}

/** The record as the server has it by now, with what was changed here laid over it. */
export type SentRecord<Form extends object> = Form & { id?: Id }

/** A part of a record that several pages and phones edit; without an id a new one. */
export function useRecordForm<Form extends object>(firstId: Id | undefined, { pick, read }: RecordFormSettings<Form>) {
  const form = ref() as Ref<Form | undefined>
  let id = firstId
  /** What the server has of it. */
  const saved = ref() as Ref<Form | undefined>

  const changes = (): Partial<Form> => (form.value && saved.value ? changedFields(form.value, saved.value) : {})

  const { takeBack } = useKeptWriting(
    usePage().address,
    () => (Object.keys(changes()).length || id !== firstId ? { id, changes: copyOf(changes()) } : undefined),
    // Another page goes on with it: here stands only what was saved.
    () => void (form.value = copyOf(saved.value)),
  )
  /** What was written here before the login ended. */
  let kept: { id?: Id; changes: Partial<Form> } | undefined

  const { state, reason, reload } = useRecord(async () => {
    if (!form.value) kept ??= await takeBack()
    id = kept?.id ?? id
    const record = id ? await read(id) : {}
    if (!form.value) {
      const known = pick(record)
      saved.value = copyOf(known)
      form.value = { ...known, ...kept?.changes }
    }
    return { data: form.value } as ApiResponse<Form | undefined>
  })

  async function send<Answer>(call: (record: SentRecord<Form>) => Promise<Answer>) {
    const record: Partial<Form> = id ? await read(id) : {}
    const sent = copyOf(form.value!)
    const answer = await call({ ...record, ...pick(record), ...changedFields(sent, saved.value!), id })
    saved.value = sent
    return answer
  }

  return {
    form,
    state,
    reason,
    reload,
    changes,
    send,
    id: () => id,
    /** From its first save on a new record has an id. */
    setId: (given: Id) => void (id = given),
    /** A record that the server has got from here without an answer: it may hold what has been taken out since. */
    async takeOver(given: Id) {
      saved.value = copyOf(pick(await read(given)))
      id = given
    },
  }
}
