import { defineStore } from 'pinia'
import { ref } from 'vue'
import { storage } from '@/platform/storage'

/** 0: the member's or buyer's view. 1: the leader's or seller's back office. */
export type PersonalMode = 0 | 1

/** Kept, as a browser that reloads opens the same pages again. */
const modeStore = (name: string) =>
  defineStore(name, () => {
    const key = `${name}Mode`
    const IsPersonal = ref(storage.get<PersonalMode>(key) ?? 0)
    function setIsPersonal(value: PersonalMode) {
      IsPersonal.value = value
      storage.set(key, value)
    }
    return { IsPersonal, setIsPersonal }
  })

export const useGroupStore = modeStore('group')
export const useStallStore = modeStore('stall')
