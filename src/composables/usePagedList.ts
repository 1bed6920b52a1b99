import { computed, ref, shallowRef } from 'vue'
import { reasonText } from '@/api/reasonText'
import type { ApiResponse } from '@/api/request'
import { onPageRetry } from '@/platform/page'
import { sameId, type Id } from '@/utils/sameId'
import { currentReader } from './forReader'

export interface PagedListOptions<Row, Data = Row[]> {
  load: (page: number, size: number) => Promise<ApiResponse<Data>>
  size?: number
  /** A page with fewer rows than this is a short one, where a server may send fewer than it was asked for. */
  shortBelow?: number
  /** Where the rows stand in the answer, when its data is not the list itself. */
  rowsOf?: (data: Data) => Row[]
  /** What a row is found by, for rows without `id`. */
  keyOf?: (row: Row) => Id | undefined
  /**
   * What ends the list: a page with fewer rows than asked (the rule), as many rows as `total` says, either, or nothing.
   * Where an answer has no `total`, a short page ends the list.
   */
  end?: 'short page' | 'total' | 'either' | 'never'
  /** Empties the list when a refresh starts; otherwise the old rows stay until the answer comes. */
  emptyFirst?: boolean
  /** Posts to browse: whoever has read on after a pull keeps the old ones. Other lists must show how things are. */
  isFeed?: boolean
}

interface Wrapped {
  records?: unknown[]
  list?: unknown[]
  rows?: unknown[]
  total?: number
}

/** Some lists come wrapped in a record, and some with their total beside them. */
function listIn(data: unknown) {
  if (Array.isArray(data)) return data
  const { records, list, rows } = (data ?? {}) as Wrapped
  return records ?? list ?? rows ?? []
}
const totalIn = ({ data, total }: ApiResponse<unknown>) => (data as Wrapped | null)?.total ?? total ?? NaN

/**
 * One paged list: pages counted from 1, a page counts only when it has arrived, answers to an older request are
 * dropped, and a refresh always starts at page 1, also while a page is on its way. What is done here meanwhile is done to
 * the answer, too.
 */
export function usePagedList<Row extends object, Data = Row[]>(options: PagedListOptions<Row, Data>) {
  const { load, size = 10, shortBelow = size, end = 'short page', emptyFirst = false, isFeed = false } = options
  const rowsOf = options.rowsOf ?? (listIn as (data: Data) => Row[])
  const keyOf = options.keyOf ?? ((row: Row) => (row as { id?: Id }).id)

  const rows = shallowRef<Row[]>([])
  const total = ref(0)
  const loading = ref(false)
  const loaded = ref(false)
  const finished = ref(false)
  const failed = ref(false)
  /** Why, as far as the server said it. */
  const reason = ref('')
  let page = 0
  /** The last request was for the list from its start, not for more of it. */
  let askedAnew = false
  /** Rows that went since the last page came: as many have moved up from the pages to come. */
  let removedCount = 0
  /** Rows that have left the server's list and go on showing here. */
  let staleCount = 0
  let requestId = 0
  /** What was done here since the last request left: its answer may not know of it. */
  let steps: (() => void)[] = []

  /**
   * Answers whether it came, and was still wanted. `known`: how many rows the server had when it last answered.
   * `hasReadOn`: whether somebody reads further down by now, where the first page alone would take their rows away.
   */
  async function ask(
    from: number,
    to: number,
    anew = false,
    known = anew ? Infinity : total.value,
    hasReadOn = () => false,
  ): Promise<boolean> {
    const asked = ++requestId
    const movedUp = removedCount
    askedAnew = anew
    steps = []
    loading.value = true
    failed.value = false
    try {
      const pages = Array.from({ length: to - from + 1 }, (_, index) => from + index)
      const answers = await Promise.all(pages.map((at) => load(at, size)))
      if (asked !== requestId) return false
      if (hasReadOn()) {
        if (isFeed) return false
        if (page > to) return renew()
      }

      const totals = answers.map(totalIn)
      const totalSent = totals[totals.length - 1]!
      const removedMeanwhile = removedCount - movedUp
      const lowest = Math.min(...totals)
      // Rows have left between two answers. What stood behind them has moved up, and would be skipped.
      if (lowest < known && (!anew || totals.some((one) => one !== totalSent))) {
        if (anew) return ask(from, to, true, lowest, hasReadOn)
        const left = known - lowest
        removedCount += left
        staleCount += Math.max(left - removedMeanwhile, 0)
        total.value = Math.min(total.value, lowest)
        return ask(nextPage(), nextPage() + to - from, false, lowest)
      }

      removedCount = anew ? 0 : removedMeanwhile
      if (anew) staleCount = 0
      const arrived = answers.map(({ data }) => rowsOf(data) ?? [])
      // A list that grew at its top between two pages sends its last rows again.
      rows.value = arrived.reduce(
        (before, rowsOfPage) => [...before, ...rowsOfPage.filter((row) => isNew(row, before))],
        anew ? [] : rows.value,
      )
      total.value = Number.isNaN(totalSent) ? rows.value.length : totalSent - removedCount
      page = from + Math.max(arrived.filter(({ length }) => length).length - 1, 0)
      loaded.value = true
      finished.value = hasEnded(arrived[arrived.length - 1]!.length, totalSent)
      loading.value = false
      for (const step of steps) step()
      return true
    } catch (error) {
      // The same page is asked again next time.
      if (asked === requestId && !(isFeed && hasReadOn())) {
        failed.value = true
        reason.value = reasonText(error)
      }
      return false
    } finally {
      if (asked === requestId) loading.value = false
    }
  }

  function hasEnded(arrived: number, totalSent: number) {
    if (!arrived) return true
    if (end === 'never') return false
    const isShort = arrived < shortBelow
    if (end === 'short page' || Number.isNaN(totalSent)) return isShort
    return rows.value.length - staleCount >= totalSent || (end === 'either' && isShort)
  }

  /** Starts again at page 1, or reads all anew where whoever has pulled for it reads on; answers whether it came. */
  async function refresh() {
    if (emptyFirst) {
      rows.value = []
      loaded.value = finished.value = false
    }
    const hasReadOn = currentReader()
    return ask(1, 1, true, Infinity, () => rows.value.length > 0 && hasReadOn())
  }

  /** Reads everything again that is shown. The old rows stay until as many new ones have come, so nobody loses their place. */
  const renew = () => ask(1, Math.max(page, 1), true)

  const nextPage = () => Math.max(Math.floor((page * size - removedCount) / size), 0) + 1

  /** The next page, unless one is on its way or there is none. Where there is no next one, a failed refresh again. */
  async function more() {
    if (failed.value && askedAnew && (finished.value || !rows.value.length)) await renew()
    else if (!loading.value && !finished.value) await ask(nextPage(), nextPage())
  }

  /**
   * Everything that is left, one page first and then ever more at once. What then gets to the list's end doesn't come a
   * second time, with its page.
   */
  async function rest() {
    for (let count = 1; !finished.value; count *= 2) {
      if (!(await ask(nextPage(), nextPage() + count - 1))) return
    }
  }

  /** Empties the list and forgets what is on its way, for a list that starts anew on its next visit. */
  function reset() {
    requestId++
    page = removedCount = staleCount = 0
    rows.value = []
    loading.value = loaded.value = finished.value = failed.value = false
  }

  const find = (id: Id) => rows.value.find((row) => sameId(keyOf(row), id))

  /** Does it to the rows that show and to those that are on their way. */
  const told =
    <Given extends unknown[]>(step: (...given: Given) => void) =>
    (...given: Given) => {
      if (loading.value) steps.push(() => step(...given))
      step(...given)
    }

  const map = (change: (row: Row) => Row) => void (rows.value = rows.value.map(change))

  const change = (id: Id, part: Partial<Row>) => map((row) => (sameId(keyOf(row), id) ? { ...row, ...part } : row))

  function isNew(row: Row, among = rows.value) {
    const key = keyOf(row)
    return key === undefined || !among.some((one) => sameId(keyOf(one), key))
  }

  /**
   * Puts a row that the server's list has got at its end below the others, once. Into a list loaded to its end only:
   * elsewhere the row comes with its page.
   */
  function append(row: Row) {
    if (!finished.value || !isNew(row)) return
    rows.value = [...rows.value, row]
    total.value++
  }

  /** Shows a new row at once, below those that have come, wherever in the server's list it stands. */
  function appendEarly(row: Row) {
    if (!isNew(row)) return
    rows.value = [...rows.value, row]
    total.value++
  }

  /** Takes out a row that the server's list no longer has either. A list without rows can't be scrolled on: it asks. */
  function remove(id: Id) {
    const left = rows.value.filter((row) => !sameId(keyOf(row), id))
    const count = rows.value.length - left.length
    removedCount += count
    total.value -= count
    rows.value = left
    if (count && !left.length) void more()
  }

  /** Rows that stay here have left the server's list; below 0: have come back to its top. */
  function shift(count: number) {
    removedCount += count
    staleCount += count
    total.value -= count
  }

  /** Loading before anything has arrived, failed with nothing to show, empty, or ready. */
  const state = computed(() => {
    if (rows.value.length) return 'ready'
    if (failed.value) return 'failed'
    return loaded.value && finished.value ? 'empty' : 'loading'
  })

  onPageRetry(() => state.value === 'failed' && refresh())

  return {
    rows,
    total,
    loading,
    loaded,
    finished,
    failed,
    reason,
    state,
    keyOf,
    refresh,
    renew,
    more,
    rest,
    reset,
    find,
    map: told(map),
    change: told(change),
    append: told(append),
    appendEarly: told(appendEarly),
    remove: told(remove),
    shift: told(shift),
  }
}

export type PagedList = Pick<
  ReturnType<typeof usePagedList>,
  'loading' | 'finished' | 'failed' | 'reason' | 'more' | 'state'
>
