/*
 * Keeps keyword lists in `ownStorage`, one key for each search. Changes read the stored list anew
 * and write it back whole, so an instance holds nothing but its key.
 */
import { ownStorage } from '@/stores/ownStorage'

const most = 20

/** Keywords that were searched for, newest first and each once. */
export class SearchHistoryStore {
  constructor(private readonly key: string) {}

  get(): string[] {
    const stored = ownStorage.get<unknown>(this.key)
    return Array.isArray(stored) ? stored : []
  }

  set(list: string[]) {
    ownStorage.set(this.key, list)
  }

  add(keyword: string) {
    // The repeated keyword is filtered out before the cut, so searching it again pushes no other
    // one out.
    if (keyword) this.set([keyword, ...this.get().filter((other) => other !== keyword)].slice(0, most))
  }

  clear() {
    ownStorage.remove(this.key)
  }
}

export const homeSearchHistoryStore = new SearchHistoryStore('search_history')
export const groupOrderSearchHistoryStore = new SearchHistoryStore('group_order_search_history')
export const stallSearchHistoryStore = new SearchHistoryStore('stall_search_history')
