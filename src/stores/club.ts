import { defineStore } from 'pinia'
import { shallowRef } from 'vue'
import type { Corporation } from '@/api/corporation'

/** The signed-in user's own society with their role in it: 0 owner, 1 vice owner, 2 member. */
export type ClubInfo = Partial<Corporation>

/** Filled by the society pages; also empty until one of them, or `ownSociety`, has asked. */
export const useClubStore = defineStore('club', () => {
  const clubInfo = shallowRef<ClubInfo>({})
  const setClubInfo = (record: ClubInfo) => void (clubInfo.value = record)
  return { clubInfo, setClubInfo }
})
