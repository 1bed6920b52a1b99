import { beforeEach, expect, test, vi } from 'vitest'
import { platformName } from '@/platform/device'
import { openDialog } from '@/platform/messages'
import * as notifications from '@/platform/notifications'
import { checkNotificationPermission } from './setting'

vi.mock('@/platform/device', () => ({ platformName: vi.fn() }))
vi.mock('@/platform/notifications')

const { areNotificationsEnabled, openNotificationSettings, readNotificationPermission, requestNotificationPermission } =
  vi.mocked(notifications)

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
})

async function answerDialog(confirm: boolean) {
  const asked = Boolean(openDialog.value)
  openDialog.value?.answer({ confirm, value: '' })
  await vi.advanceTimersByTimeAsync(800)
  return asked
}

test.each([
  ['authorized', true, false],
  ['config error', false, false],
  ['denied', false, true],
] as const)('iOS: "%s"', async (permission, allowed, asked) => {
  vi.mocked(platformName).mockReturnValue('ios')
  readNotificationPermission.mockResolvedValue(permission)
  expect(await checkNotificationPermission()).toBe(allowed)
  expect(await answerDialog(false)).toBe(asked)
  expect(requestNotificationPermission).not.toHaveBeenCalled()
})

test('iOS asks the system first when the user has never been asked', async () => {
  vi.mocked(platformName).mockReturnValue('ios')
  readNotificationPermission.mockResolvedValue('not determined')
  requestNotificationPermission.mockResolvedValue(true)
  expect(await checkNotificationPermission()).toBe(true)
  expect(await answerDialog(false)).toBe(false)

  requestNotificationPermission.mockResolvedValue(false)
  const refused = checkNotificationPermission()
  await vi.advanceTimersByTimeAsync(799)
  expect(openDialog.value).toBeUndefined()
  await vi.advanceTimersByTimeAsync(1)
  expect(await refused).toBe(false)
  expect(await answerDialog(false)).toBe(true)
})

test('Android: a request that fails leaves the word to the system switch, and nobody is bothered on a guess', async () => {
  vi.mocked(platformName).mockReturnValue('android')
  requestNotificationPermission.mockRejectedValue(new Error('no such permission'))
  areNotificationsEnabled.mockRejectedValueOnce(new Error('unreadable')).mockResolvedValueOnce(false)
  expect(await checkNotificationPermission()).toBe(true)
  expect(await checkNotificationPermission()).toBe(false)
  expect(await answerDialog(true)).toBe(true)
  expect(openNotificationSettings).toHaveBeenCalledTimes(1)
})

test('one question at a time', async () => {
  vi.mocked(platformName).mockReturnValue('ios')
  readNotificationPermission.mockResolvedValue('denied')
  await checkNotificationPermission()
  const first = openDialog.value
  await checkNotificationPermission()
  expect(openDialog.value).toBe(first)
  await answerDialog(false)
})
