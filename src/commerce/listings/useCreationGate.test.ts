import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { openDialog } from '@/platform/messages'
import { wait } from '@/platform/wait'
import type { UserInfo } from '@/stores/session'
import { useUserStore } from '@/stores/user'
import { refreshUserInfo } from '@/utils/signIn'
import { useCreationGate } from './useCreationGate'

vi.mock('@/utils/signIn')
vi.mock('@/platform/page', async (original) => ({
  ...(await original<object>()),
  usePage: () => ({ isOnTop: () => true }),
}))

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
})
afterEach(() => vi.useRealTimers())

test('on a dead line who isn’t verified hears so after a second', async () => {
  useUserStore().setUserInfo({ id: 1, certifyStatus: 0 } as UserInfo)
  vi.mocked(refreshUserInfo).mockReturnValue(new Promise(() => undefined))
  const { pass } = useCreationGate({ unverified: '请先认证', waiting: '' })
  void pass(async () => undefined)
  await vi.advanceTimersByTimeAsync(1000)
  expect(openDialog.value?.text).toBe('请先认证')
})

test('on a slow line who has handed in their papers waits for the answer', async () => {
  const user = useUserStore()
  user.setUserInfo({ id: 1, certifyStatus: 1, isRealName: true } as UserInfo)
  vi.mocked(refreshUserInfo).mockImplementation(async () => {
    await wait(3000)
    user.setUserInfo({ id: 1, certifyStatus: 2, isRealName: true } as UserInfo)
    return user.userInfo!
  })
  const open = vi.fn(async () => undefined)
  void useCreationGate({ unverified: '', waiting: '请等待审核' }).pass(open)
  await vi.advanceTimersByTimeAsync(3000)
  expect(open).toHaveBeenCalledOnce()
})
