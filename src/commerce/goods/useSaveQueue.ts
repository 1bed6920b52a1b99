import { shallowReactive } from 'vue'
import type { ApiResponse } from '@/api/request'
import { turnsOf } from '@/utils/inTurnFor'
import type { Id } from '@/utils/sameId'
import { createSaver, type Change, type RecordStore } from './createSaver'
import { tellStock, type Stocked } from './stock'

interface EditedRow extends Stocked {
  id: Id
  /** Edited in place as well. */
  bundlingGoods?: this[] | null
}

interface EditedStore<Row> extends RecordStore<Row> {
  /** Takes over the record that went out: it knows what others have bought and edited meanwhile. */
  show: (row: Row) => void
}

/** Without another change, ms. */
const pause = 300

/**
 * Records that are edited in place, each field on its own. One save a record at a time, with everything changed until
 * then; what failed stays pending and goes along with the next save.
 */
export function useSaveQueue<Row extends EditedRow>(store: EditedStore<Row>) {
  /** Changes that the server does not surely have, by the record's id. */
  const pending = shallowReactive(new Map<string, Change<Row>>())
  const failed = shallowReactive(new Set<string>())
  const running = new Map<string, Promise<boolean>>()
  /** Saves that wait for the end of a run of small changes. */
  const waiting = new Map<string, ReturnType<typeof setTimeout>>()
  const { send, sending, forget: forgetAttempt } = createSaver(store)
  /** Saves of pages that were left: who saw the stock before them would add the same pieces again. */
  const earlier = turnsOf('goods ')

  function setPending(key: string, change: Change<Row>) {
    if (change.pieces || Object.keys(change.fields).length) pending.set(key, change)
    else pending.delete(key)
  }

  /** What was changed again while it was on its way is still to be saved. */
  function takeOff(key: string, sent: Change<Row>) {
    const { fields, pieces } = pending.get(key) ?? sent
    const later = Object.entries(fields).filter(([field, value]) => sent.fields[field as keyof Row] !== value)
    setPending(key, { fields: Object.fromEntries(later) as Partial<Row>, pieces: pieces - sent.pieces })
  }

  async function saveAll(id: Id) {
    const key = String(id)
    failed.delete(key)
    try {
      for (let change = pending.get(key); change; change = pending.get(key)) {
        const saved = await send(id, change)
        takeOff(key, change)
        store.show(asTyped(saved))
        tellStock(change.fields.residue, saved)
      }
      return true
    } catch {
      // The request layer has told the user.
      failed.add(key)
      return false
    } finally {
      running.delete(key)
    }
  }

  /** Saves what is pending of a record, and answers whether the server has all of it. */
  async function settle(id: Id): Promise<boolean> {
    const key = String(id)
    clearTimeout(waiting.get(key))
    if (!pending.has(key)) return true
    // One errand with what was changed since: whoever leaves is asked once for all of it.
    const run = running.get(key) ?? sending.run(() => saveAll(id))
    running.set(key, run)
    return run
  }

  const settleAll = () => Promise.all([...pending.keys()].map(settle))

  function note(id: Id, part: Partial<Row>, more: number) {
    const { fields, pieces = 0 } = pending.get(String(id)) ?? {}
    setPending(String(id), { fields: { ...fields, ...part } as Partial<Row>, pieces: pieces + more })
  }

  /** `pieces`: how many came or went, where the stock was typed. */
  function change(id: Id, part: Partial<Row>, pieces = 0) {
    note(id, part, pieces)
    return settle(id)
  }

  /** For a stepper: one save after the last of many taps. */
  function changeSoon(id: Id, part: Partial<Row>) {
    note(id, part, 0)
    clearTimeout(waiting.get(String(id)))
    waiting.set(
      String(id),
      setTimeout(() => void settle(id), pause),
    )
  }

  /** These fields have been saved elsewhere since, or the whole record is gone: what is pending of them is out of date. */
  function forget(id: Id, fields?: readonly (keyof Row)[]) {
    const key = String(id)
    const change = pending.get(key)
    if (!change) return
    const isOld = (field: string) => !fields || fields.includes(field as keyof Row)
    const left = Object.entries(change.fields).filter(([field]) => !isOld(field))
    if (isOld('residue')) forgetAttempt(id)
    setPending(key, { fields: Object.fromEntries(left) as Partial<Row>, pieces: isOld('residue') ? 0 : change.pieces })
    if (!pending.has(key)) failed.delete(key)
  }

  /** A row from the server as the user has left it. */
  const asTyped = (row: Row): Row => ({
    ...row,
    ...(row.bundlingGoods && { bundlingGoods: row.bundlingGoods.map(asTyped) }),
    ...pending.get(String(row.id))?.fields,
  })

  async function read(ask: () => Promise<ApiResponse<Row[]>>): Promise<ApiResponse<Row[]>> {
    await earlier
    const answer = await ask()
    return { ...answer, data: (answer.data ?? []).map(asTyped) }
  }

  return {
    change,
    changeSoon,
    settle,
    settleAll,
    forget,
    read,
    hasUnsaved: () => pending.size > 0,
    sending,
    hasFailed: (id: Id) => failed.has(String(id)),
  }
}
