import { shallowReactive } from 'vue'
import type { ApiResponse } from '@/api/request'
import type { Id } from '@/utils/sameId'
import { saveGoods, type GoodsStore } from './saveGoods'

/**
 * Records that are edited in place, each field on its own. One save a record at a time, with everything changed until
 * then laid over the newest record; what failed stays pending and goes along with the next save.
 */
export function useSaveQueue<Row extends { id: Id }>(store: GoodsStore<Row>) {
  /** Changes that the server does not surely have, by the record's id. */
  const pending = shallowReactive(new Map<string, Partial<Row>>())
  const failed = shallowReactive(new Set<string>())
  const running = new Map<string, Promise<boolean>>()
  /** What has been changed since each list that is on its way was asked for. */
  const readings = new Set<Map<string, Partial<Row>>>()

  async function saveAll(id: Id) {
    const key = String(id)
    failed.delete(key)
    try {
      while (pending.has(key)) {
        const sent = { ...pending.get(key) } as Partial<Row>
        await saveGoods(store, id, sent)
        // What was changed again meanwhile is still to be saved.
        const later = Object.entries(pending.get(key)!).filter(([field, value]) => sent[field as keyof Row] !== value)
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
    if (!pending.has(key)) return true
    const run = running.get(key) ?? saveAll(id)
    running.set(key, run)
    return run
  }

  function change(id: Id, part: Partial<Row>) {
    const key = String(id)
    for (const changes of [pending, ...readings]) changes.set(key, { ...changes.get(key), ...part } as Partial<Row>)
    return settle(id)
  }

  /** Rows from the server as the user has left them: the answer may be older than what was saved while it came. */
  async function read(ask: () => Promise<ApiResponse<Row[]>>): Promise<ApiResponse<Row[]>> {
    const changes = new Map(pending)
    readings.add(changes)
    try {
      const answer = await ask()
      return { ...answer, data: (answer.data ?? []).map((row) => ({ ...row, ...changes.get(String(row.id)) })) }
    } finally {
      readings.delete(changes)
    }
  }

  return { change, settle, read, hasFailed: (id: Id) => failed.has(String(id)) }
}
