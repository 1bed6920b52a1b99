import { computed, shallowReactive, toValue, type MaybeRefOrGetter } from 'vue'
import type { Id } from '@/utils/sameId'

export interface TickMode<Row> {
  /** What can be ticked in this mode. */
  accepts: (row: Row) => boolean
  /** What "all" ticks, where that is less. */
  covers?: (row: Row) => boolean
}

/**
 * Orders ticked to do something with all of them. Each mode and tab remembers its own ticks. A tick counts only while
 * its order may still be ticked: it may have been closed since.
 */
export function useTickMode<Row extends { id: Id }>(
  rows: MaybeRefOrGetter<readonly Row[]>,
  mode: MaybeRefOrGetter<TickMode<Row> | undefined>,
  /** Tells modes and tabs apart. */
  place: MaybeRefOrGetter<string>,
) {
  const ticks = shallowReactive(new Set<string>())
  const keyOf = ({ id }: Row) => `${toValue(place)} ${id}`
  const accepts = (row: Row) => Boolean(toValue(mode)?.accepts(row))
  const isTicked = (row: Row) => ticks.has(keyOf(row)) && accepts(row)

  function set(row: Row, on: boolean) {
    if (on) ticks.add(keyOf(row))
    else ticks.delete(keyOf(row))
  }
  const toggle = (row: Row) => accepts(row) && set(row, !isTicked(row))

  const covered = computed(() => toValue(rows).filter((row) => accepts(row) && (toValue(mode)?.covers?.(row) ?? true)))
  const all = computed({
    get: () => covered.value.length > 0 && covered.value.every(isTicked),
    set: (on) => covered.value.forEach((row) => set(row, on)),
  })
  const ticked = computed(() => toValue(rows).filter(isTicked))

  return { accepts, isTicked, toggle, all, ticked, clear: () => ticks.clear() }
}
