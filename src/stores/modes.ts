import { defineStore } from 'pinia'
import { ref } from 'vue'

/** 0: the member's or buyer's view. 1: the leader's or seller's back office. */
export type PersonalMode = 0 | 1

const modeStore = (name: string) =>
  defineStore(name, () => {
    const IsPersonal = ref<PersonalMode>(0)
    const setIsPersonal = (value: PersonalMode) => void (IsPersonal.value = value)
    return { IsPersonal, setIsPersonal }
  })

export const useGroupStore = modeStore('group')
export const useStallStore = modeStore('stall')
