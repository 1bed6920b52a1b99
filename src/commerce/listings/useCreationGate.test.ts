import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { openDialog } from '@/platform/messages'
import type { UserInfo } from '@/stores/session'
import { useUserStore } from '@/stores/user'
import { refreshUserInfo } from '@/utils/signIn'
import { useCreationGate } from './useCreationGate'

vi.mock('@/utils/signIn')
vi.mock('@/platform/page', async (original) => ({
  ...(await original<object>()),
  usePage: () => ({ isOnTop: () => true }),
}))

test('on a dead line who isn’t verified hears so after a second', async () => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  useUserStore().setUserInfo({ id: 1, certifyStatus: 0 } as UserInfo)
  vi.mocked(refreshUserInfo).mockReturnValue(new Promise(() => undefined))
  const { pass } = useCreationGate({ unverified: '请先认证', waiting: '' })
  void pass(async () => undefined)
  await vi.advanceTimersByTimeAsync(1000)
  expect(openDialog.value?.text).toBe('请先认证')
  vi.useRealTimers()
})
