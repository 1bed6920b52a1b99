import { shallowReactive } from 'vue'
import type { ApiResponse } from '@/api/request'
import type { Id } from '@/utils/sameId'

interface GoodsStore<Row> {
  read: (id: Id) => Promise<Row>
  save: (row: Row) => Promise<unknown>
  /** Fields that a save without an answer has set after all, told by the record before it and the record now. */
  arrived?: (before: Row, now: Row) => (keyof Row)[]
}

interface EditedRow {
  id: Id
  /** Edited in place as well. */
  bundlingGoods?: this[] | null
}

/** Without another change, ms. */
const pause = 300

/**
 * Records that are edited in place, each field on its own. One save a record at a time, with everything changed until
 * then laid over the newest record; what failed stays pending and goes along with the next save.
 */
export function useSaveQueue<Row extends EditedRow>(store: GoodsStore<Row>) {
  /** Changes that the server does not surely have, by the record's id. */
  const pending = shallowReactive(new Map<string, Partial<Row>>())
  const failed = shallowReactive(new Set<string>())
  const running = new Map<string, Promise<boolean>>()
  /** Saves that wait for the end of a run of small changes. */
  const waiting = new Map<string, ReturnType<typeof setTimeout>>()
  /** The last save of a record that got no good answer. */
  const unanswered = new Map<string, { before: Row; sent: Partial<Row> }>()
  /** What has been changed since each list that is on its way was asked for. */
  const readings = new Set<Map<string, Partial<Row>>>()

  /** A stock that arrived has been sold from since: sent again, it would bring the sold pieces back. */
  function dropArrived(key: string, now: Row) {
    const last = unanswered.get(key)
    const changes = { ...pending.get(key) } as Partial<Row>
    for (const field of (last && store.arrived?.(last.before, now)) ?? []) {
      if (changes[field] === last!.sent[field]) delete changes[field]
    }
    pending.set(key, changes)
  }

  async function saveAll(id: Id) {
    const key = String(id)
    failed.delete(key)
    try {
      while (pending.has(key)) {
        const before = await store.read(id)
        dropArrived(key, before)
        const sent = { ...pending.get(key) } as Partial<Row>
        unanswered.set(key, { before, sent })
        if (Object.keys(sent).length) await store.save({ ...before, ...sent })
        unanswered.delete(key)
        // What was changed again meanwhile is still to be saved.
        const later = Object.entries(pending.get(key) ?? {}).filter(
          ([field, value]) => sent[field as keyof Row] !== value,
        )
        if (later.length) pending.set(key, Object.fromEntries(later) as Partial<Row>)
        else pending.delete(key)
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
    const run = running.get(key) ?? saveAll(id)
    running.set(key, run)
    return run
  }

  const settleAll = () => Promise.all([...pending.keys()].map(settle))

  function note(id: Id, part: Partial<Row>) {
    const key = String(id)
    for (const changes of [pending, ...readings]) changes.set(key, { ...changes.get(key), ...part } as Partial<Row>)
  }

  function change(id: Id, part: Partial<Row>) {
    note(id, part)
    return settle(id)
  }

  /** For a stepper: one save after the last of many taps. */
  function changeSoon(id: Id, part: Partial<Row>) {
    note(id, part)
    clearTimeout(waiting.get(String(id)))
    waiting.set(
      String(id),
      setTimeout(() => void settle(id), pause),
    )
  }

  /** These fields have been saved elsewhere since: what is pending of them is out of date. */
  function forget(id: Id, fields: readonly (keyof Row)[]) {
    const key = String(id)
    const left = { ...pending.get(key) } as Partial<Row>
    for (const field of fields) delete left[field]
    if (Object.keys(left).length) return void pending.set(key, left)
    pending.delete(key)
    failed.delete(key)
  }

  /** Rows from the server as the user has left them: the answer may be older than what was saved while it came. */
  async function read(ask: () => Promise<ApiResponse<Row[]>>): Promise<ApiResponse<Row[]>> {
    const changes = new Map(pending)
    const asTyped = (row: Row): Row => ({
      ...row,
      ...(row.bundlingGoods && { bundlingGoods: row.bundlingGoods.map(asTyped) }),
      ...changes.get(String(row.id)),
    })
    readings.add(changes)
    try {
      const answer = await ask()
      return { ...answer, data: (answer.data ?? []).map(asTyped) }
    } finally {
      readings.delete(changes)
    }
  }

  return {
    change,
    changeSoon,
    settle,
    settleAll,
    forget,
    read,
    isPending: (id: Id) => pending.has(String(id)),
    hasFailed: (id: Id) => failed.has(String(id)),
  }
}
