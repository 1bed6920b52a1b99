import { ref, type Ref } from 'vue'
import { quietly } from '@/api/quietly'
import { mayBeDone } from '@/api/reasonText'
import type { ApiResponse } from '@/api/request'
import { useKeptWriting } from '@/composables/useKeptWriting'
import { useRecord } from '@/composables/useRecord'
import { askWhile } from '@/hooks/askWhile'
import { createSending } from '@/hooks/createSending'
import { dismissQuestion } from '@/platform/messages'
import { usePage } from '@/platform/page'
import { changedFields, copyOf } from '@/utils/changedFields'
import { inTurnFor } from '@/utils/inTurnFor'
import type { Id } from '@/utils/sameId'

export interface RecordFormSettings<Form extends object> {
  /** What is written here, with its defaults; the rest of the record belongs to other pages. */
  pick: (record: Partial<Form>) => Form
  read: (id: Id) => Promise<Partial<Form>>
}

/** The record as the server has it by now, with what was changed here laid over it. */
export type SentRecord<Form extends object> = Form & { id?: Id }

/** Owner and helpers all write their lines into these: whoever saves last would erase those of the others. */
const sharedTexts = ['notice', 'detail']

/** What a record has in the fields of another one. */
const sameFields = <Form extends object>(record: Partial<Form>, fields: object) =>
  Object.fromEntries(Object.keys(fields).map((field) => [field, record[field as keyof Form]])) as Partial<Form>

/** A part of a record that several pages and phones edit; without an id a new one. */
export function useRecordForm<Form extends object>(firstId: Id | undefined, { pick, read }: RecordFormSettings<Form>) {
  const { address, isOnTop } = usePage()
  const form = ref() as Ref<Form | undefined>
  let id = firstId
  /** What the server has of it. */
  const saved = ref() as Ref<Form | undefined>

  /** What was sent and not answered: the server may have it, so whoever has taken it back has changed it again. */
  let unanswered: Partial<Form> = {}
  /** The record as it was last read, for the texts that are written here. */
  let seen: Partial<Form> = {}
  let looking: Promise<unknown> = Promise.resolve()
  const sending = createSending()

  /** Whoever reads it waits as well: their own words of a moment ago would pass for somebody else's. */
  const inTurn = <Result>(work: () => Promise<Result>) => (id ? inTurnFor(`shop ${id}`, work) : work())

  const changes = (): Partial<Form> =>
    form.value && saved.value
      ? { ...sameFields(form.value, unanswered), ...changedFields(form.value, saved.value) }
      : {}

  const { takeBack } = useKeptWriting(
    address,
    () => {
      const changed = copyOf(changes())
      if (!Object.keys(changed).length && id === firstId) return undefined
      return { id, changes: changed, seen: sameFields(seen, changed) }
    },
    // Another page goes on with it: here stands only what was saved.
    () => void (form.value = copyOf(saved.value)),
  )
  /** What was written here before the login ended. */
  let kept: { id?: Id; changes: Partial<Form>; seen: Partial<Form> } | undefined

  const { state, reason, reload } = useRecord(async () => {
    if (!form.value) kept ??= await takeBack()
    id = kept?.id ?? id
    const record = id ? await inTurn(() => read(id!)) : {}
    if (!form.value) {
      const known = pick(record)
      saved.value = copyOf(known)
      seen = { ...saved.value, ...kept?.seen }
      form.value = { ...known, ...kept?.changes }
    }
    return { data: form.value } as ApiResponse<Form | undefined>
  })

  /** After one's own save: servers tidy texts, and that is nobody else's change. */
  function lookAgain(sent: Partial<Form>) {
    if (!id || !sharedTexts.some((field) => field in sent)) return
    looking = quietly(() => read(id!)).then(
      (record) => Object.assign(seen, sameFields(pick(record), sent)),
      () => Object.assign(seen, sent),
    )
  }

  /** Asked only as long as the page is there: the next save of the record waits for the answer. */
  async function mayReplace(latest: Form, changed: Partial<Form>) {
    const isForeign = (field: keyof Form) =>
      field in changed && ![seen, unanswered, changed].some((known) => known[field] === latest[field])
    if (!(sharedTexts as (keyof Form)[]).some(isForeign)) return true
    // Whoever wanted to leave and waits for the save would wait for ever.
    if (isOnTop()) dismissQuestion()
    return (await askWhile(isOnTop, { text: '该内容刚被他人修改，仍要覆盖吗？' })).confirm
  }

  async function sendNow<Answer>(call: (record: SentRecord<Form>) => Promise<Answer>) {
    await looking
    const record: Partial<Form> = id ? await read(id) : {}
    const latest = pick(record)
    const sent = copyOf(form.value!)
    const changed = copyOf(changes())
    if (!(await mayReplace(latest, changed))) throw '未保存'
    try {
      const answer = await sending.send(() => call({ ...record, ...latest, ...changed, id }))
      saved.value = sent
      unanswered = {}
      lookAgain(changed)
      return answer
    } catch (reason) {
      if (mayBeDone(reason)) unanswered = { ...unanswered, ...changed }
      throw reason
    }
  }

  return {
    form,
    state,
    reason,
    reload,
    /** The gift is saved by its own popup. */
    hasUnsaved: () => Object.keys(changes()).some((field) => field !== 'giftType'),
    send: <Answer>(call: (record: SentRecord<Form>) => Promise<Answer>) =>
      sending.run(() => inTurn(() => sendNow(call))),
    sending,
    id: () => id,
    /** From its first save on a new record has an id. */
    setId(given: Id) {
      const isNew = !id
      id = given
      if (isNew) lookAgain(saved.value!)
    },
    /** A record that the server has got from here without an answer: it may hold what has been taken out since. */
    async takeOver(given: Id) {
      saved.value = copyOf(pick(await read(given)))
      seen = copyOf(saved.value)
      unanswered = {}
      id = given
    },
  }
}
