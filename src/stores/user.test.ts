import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import { useClubStore } from './club'
import { useUserStore } from './user'

it('leaves no society behind for whoever signs in next', () => {
  setActivePinia(createPinia())
  useClubStore().setClubInfo({ id: 1, userRole: 0 })
  useUserStore().setUserInfo({ id: 1 })
  useUserStore().logout()
  expect(useClubStore().clubInfo).toEqual({})
})
