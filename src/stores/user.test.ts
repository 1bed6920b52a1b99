/*
 * Runs the user store against real storage, at sign-out and at its first read.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import { storage } from '@/platform/storage'
import { useClubStore } from './club'
import { useUserStore } from './user'

it('leaves no society behind for whoever signs in next', () => {
  setActivePinia(createPinia())
  useClubStore().setClubInfo({ id: 1, userRole: 0 })
  // Without a token or a user logout returns at once and clears nothing.
  useUserStore().setUserInfo({ id: 1 })
  useUserStore().logout()
  expect(useClubStore().clubInfo).toEqual({})
})

it('knows from its first moment who has been verified, also where an earlier version kept that as a text', () => {
  setActivePinia(createPinia())
  // Must precede useUserStore, which reads the record once during its setup.
  storage.set('userInfo', { id: '7', certifyStatus: '2' })
  expect(useUserStore().userInfo).toEqual({ id: '7', certifyStatus: 2 })
})
