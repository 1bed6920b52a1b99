import { computed, shallowReactive, type Ref } from 'vue'
import type { Id } from '@/utils/sameId'

/** Rows that are ticked to do something with all of them. "All" means those that have been loaded. */
export function useTicks<Row extends { id: Id }>(rows: Readonly<Ref<readonly Row[]>>, { emptyIsAll = true } = {}) {
  const ids = shallowReactive(new Set<string>())
  const isTicked = ({ id }: Row) => ids.has(String(id))

  function toggle({ id }: Row) {
    const key = String(id)
    if (!ids.delete(key)) ids.add(key)
  }

  const all = computed({
    get: () => (rows.value.length ? rows.value.every(isTicked) : emptyIsAll),
    set: (on) => {
      ids.clear()
      if (on) for (const { id } of rows.value) ids.add(String(id))
    },
  })

  /** Those that are still there. */
  const ticked = computed(() => rows.value.filter(isTicked))

  return { isTicked, toggle, all, ticked, clear: () => ids.clear() }
}
