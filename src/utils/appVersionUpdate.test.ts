/*
 * Checks how versions are compared, how the server's record is read, and when an update is offered
 * and started. The platform is mocked as an iPhone, so iosUrl decides what can be had. The update
 * state belongs to the module and outlives each test, which is why some tests reset visible
 * themselves.
 */
import { expect, it, vi } from 'vitest'
import type { ApiResponse } from '@/api/request'
import { getLastSystemUpdateRecord, type SystemUpdateRecord } from '@/api/systemUpdateRecord'
import { toastText } from '@/platform/messages'
import { openExternal } from '@/platform/runtime'
import {
  appUpdateState,
  checkAppUpdate,
  compareVersions,
  normalizeUpdateRecord,
  startAppUpdate,
} from './appVersionUpdate'

vi.mock('@/api/systemUpdateRecord')
vi.mock('@/platform/device', () => ({ platformName: () => 'ios' }))
vi.mock('@/platform/runtime', () => ({
  // The build's own version counts as the installed one.
  installedVersion: (build: string) => build,
  openExternal: vi.fn(async () => undefined),
}))

// Parts are compared as numbers: 4 is less than 39, though as text "4" would come after "39". A
// missing part counts as 0. "3-beta" becomes NaN, which is falsy, so that part is passed over and
// the result is 0.
it.each([
  ['1.2.4', '1.2.39', -1],
  ['1.2.40', '1.2.39', 1],
  ['1.3', '1.2.39', 1],
  ['1.2', '1.2.0', 0],
  ['1.2.3-beta', '1.2.39', 0],
  [undefined, '0.0.1', -1],
])('compares %s with %s', (first, second, order) => {
  expect(compareVersions(first, second)).toBe(order)
})

it('forces an update only for 1, "1" and true', () => {
  const forced = [1, '1', true, 0, '0', 2, 'true'].map(
    (forceUpdate) => normalizeUpdateRecord({ forceUpdate }, 'web').forceUpdate,
  )
  expect(forced).toEqual([true, true, true, false, false, false, false])
})

it('offers a hot update only to a build that can check it', async () => {
  const record = { version: '9.0.0', iosUrl: 'https://pellu.example/app.wgt?from=app', forceUpdate: 1 }
  // Answers both checks below, unlike the answers for one call in the later tests.
  vi.mocked(getLastSystemUpdateRecord).mockResolvedValue({ data: record } as ApiResponse<SystemUpdateRecord>)
  vi.stubEnv('VITE_PACKAGE_PUBLIC_KEY', '')
  await checkAppUpdate()
  expect(appUpdateState.visible).toBe(false)
  // canBeHad asks only whether a key is set, so this text is enough for the offer to appear.
  vi.stubEnv('VITE_PACKAGE_PUBLIC_KEY', '{}')
  await checkAppUpdate()
  expect(appUpdateState.visible).toBe(true)
  // An offer left open would make the next checkAppUpdate return before it asks the server.
  appUpdateState.visible = false
})

it('offers what is newer and can be had on this phone, and answers only those who asked', async () => {
  const check = async (record: SystemUpdateRecord | Error, showLatestToast: boolean) => {
    const answer = vi.mocked(getLastSystemUpdateRecord)
    if (record instanceof Error) answer.mockRejectedValueOnce(record)
    else answer.mockResolvedValueOnce({ data: record } as ApiResponse<SystemUpdateRecord>)
    // Cleared first, so that the text returned can only come from this check.
    toastText.value = ''
    await checkAppUpdate({ showLatestToast })
    return toastText.value
  }
  vi.spyOn(console, 'warn').mockImplementation(() => undefined)

  // Newer, but without an address for this platform: packageUrl is empty and there is nothing to
  // offer.
  const onlyAndroid = { version: '9.0.0', androidUrl: 'https://pellu.example/app.apk' }
  expect(await check(onlyAndroid, true)).toBe('当前已是最新版本')
  expect(await check(onlyAndroid, false)).toBe('')
  // The server sends null for a field without a value.
  const noVersion = { version: null, iosUrl: 'https://pellu.example/app.wgt' } as unknown as SystemUpdateRecord
  // The null version becomes an empty text, which compareVersions reads as 0, so it is never
  // newer.
  expect(await check(noVersion, true)).toBe('当前已是最新版本')
  expect(await check(new Error('down'), true)).toBe('检测更新失败，请稍后重试')
  expect(await check(new Error('down'), false)).toBe('')
  expect(appUpdateState.visible).toBe(false)

  await check({ ...onlyAndroid, iosUrl: 'https://pellu.example/store' }, false)
  expect(appUpdateState).toMatchObject({ visible: true, updateInfo: { packageUrl: 'https://pellu.example/store' } })
})

it.each([0, 1])('opens the store at the tap, and closes the offer unless it is forced (%i)', async (forceUpdate) => {
  const record = { version: '9.0.0', iosUrl: 'https://pellu.example/store', forceUpdate }
  vi.mocked(getLastSystemUpdateRecord).mockResolvedValueOnce({ data: record } as ApiResponse<SystemUpdateRecord>)
  // The test before leaves its offer open.
  appUpdateState.visible = false
  await checkAppUpdate()
  vi.mocked(openExternal).mockClear()
  // Not awaited yet: the store has to be opened before startAppUpdate first gives way. This works
  // because checkAppUpdate has already loaded the installer.
  const updated = startAppUpdate()
  expect(openExternal, 'an iPhone takes what comes later for a pop-up').toHaveBeenCalledWith(record.iosUrl)
  await updated
  // A forced offer stays, so coming back from the store without the update doesn't get past it.
  expect(appUpdateState.visible).toBe(forceUpdate === 1)
})
