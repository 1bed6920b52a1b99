import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { ApiResponse } from '@/api/request'
import { fetchUserInfo } from '@/api/user'
import { toastText } from '@/platform/messages'
import { getAccessToken, getRefreshToken, getStoredUserInfo, type UserInfo } from '@/stores/session'
import { useUserStore } from '@/stores/user'
import { completeSignIn, leaveSession } from './signIn'

vi.mock('@/api/user')
vi.mock('@/platform/page', async (original) => ({
  ...(await original<typeof import('@/platform/page')>()),
  getCurrentPagePath: () => '',
  replacePage: async () => undefined,
  relaunch: async () => undefined,
}))
vi.mock('./socket', () => ({ connectSocket: () => undefined }))

/** Answers the questions for the user's record, oldest first, whenever the test wants. */
const answers: ((record: UserInfo) => void)[] = []

beforeEach(async () => {
  setActivePinia(createPinia())
  await leaveSession()
  answers.length = 0
  vi.mocked(fetchUserInfo).mockImplementation(
    () => new Promise((resolve) => answers.push((data) => resolve({ data } as ApiResponse<UserInfo>))),
  )
})

// The socket client is loaded after the sign-in; the test ends with it.
afterEach(() => vi.dynamicImportSettled())

const settled = () => new Promise((resolve) => setTimeout(resolve))

it('stores nothing when the answer holds no access token', async () => {
  expect(await completeSignIn({ refreshToken: 'r' })).toBe(false)
  expect(toastText.value).toBe('登录失败')
  expect([getAccessToken(), getRefreshToken()]).toEqual(['', ''])
})

it('drops a record that arrives after the user has signed out', async () => {
  await completeSignIn({ accessToken: 'a', refreshToken: 'r' })
  useUserStore().logout()
  answers[0]!({ id: 1 })
  await settled()
  expect(getStoredUserInfo()).toBeUndefined()
})

it('keeps the record of whoever signed in last, whichever answer comes last', async () => {
  await completeSignIn({ accessToken: 'a', refreshToken: 'r' })
  const second = completeSignIn({ accessToken: 'b', refreshToken: 's' })
  answers[1]!({ id: 2 })
  answers[0]!({ id: 1 })
  await second
  expect(useUserStore().userInfo).toEqual({ id: 2 })
  expect(getAccessToken()).toBe('b')
})

it('asks again for a record whose answer got lost, and no longer after a sign-out', async () => {
  vi.useFakeTimers()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  vi.mocked(fetchUserInfo).mockClear().mockRejectedValue(new Error('network interrupted'))
  await completeSignIn({ accessToken: 'a' })
  await vi.advanceTimersByTimeAsync(30_000)
  expect(fetchUserInfo).toHaveBeenCalledTimes(2)
  useUserStore().logout()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(fetchUserInfo).toHaveBeenCalledTimes(2)
  vi.useRealTimers()
})
