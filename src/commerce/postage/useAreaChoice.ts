import { computed, ref } from 'vue'
import type { Region, RegionGroup } from '@/api/region'
import { holds } from './provinces'

/** Provinces for one entry of a template: those that its other entries have taken can't be had. */
export function useAreaChoice(groups: () => readonly RegionGroup[], taken: () => readonly Region[]) {
  const chosen = ref<Region[]>([])

  const isChosen = (province: Region) => holds(chosen.value, province)
  const isFree = (province: Region) => isChosen(province) || !holds(taken(), province)
  const freeOf = (provinces: readonly Region[]) => provinces.filter(isFree)
  const all = computed(() => groups().flatMap(({ regionDto }) => regionDto))

  const hasAll = (free: readonly Region[]) => free.length > 0 && free.every(isChosen)

  /** All of them, or none if all are chosen already. */
  function toggle(provinces: readonly Region[]) {
    const free = freeOf(provinces)
    chosen.value = hasAll(free)
      ? chosen.value.filter((province) => !holds(free, province))
      : [...chosen.value, ...free.filter((province) => !isChosen(province))]
  }

  /** As the list has them, whatever was chosen before. While there is no list, nothing changes. */
  function toggleAll() {
    const free = freeOf(all.value)
    if (free.length) chosen.value = hasAll(free) ? [] : free
  }

  return {
    chosen,
    isChosen,
    isFree,
    freeOf,
    hasAll,
    toggle,
    allChosen: computed(() => hasAll(freeOf(all.value))),
    toggleAll,
  }
}
