import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { OneTapAnswer } from '@/platform/oneTap'

/** Shared by all runs of the app that the tests start. */
const phone = vi.hoisted(() => ({
  platformName: vi.fn(),
  toast: vi.fn(),
  hasOneTap: vi.fn(),
  setAuthSDKInfo: vi.fn(),
  checkEnvAvailable: vi.fn(),
  getLoginToken: vi.fn(),
  aliAuth: { androidSecret: '', iosSecret: '' },
}))

vi.mock('@/config', () => ({ config: { aliAuth: phone.aliAuth } }))
vi.mock('@/platform/device', () => phone)
vi.mock('@/platform/messages', () => phone)
vi.mock('@/platform/oneTap', () => phone)
vi.mock('@/api/signIn', () => ({}))
vi.mock('@/utils/signIn', () => ({}))

const never = new Promise<never>(() => {})
const ready: OneTapAnswer = { resultCode: '600000' }

beforeEach(() => {
  vi.useFakeTimers()
  vi.resetAllMocks()
  phone.platformName.mockReturnValue('android')
  phone.hasOneTap.mockReturnValue(true)
  phone.setAuthSDKInfo.mockResolvedValue(ready)
  phone.checkEnvAvailable.mockResolvedValue(ready)
  phone.aliAuth.androidSecret = phone.aliAuth.iosSecret = 'key'
})
afterEach(() => void vi.useRealTimers())

/** Taps the button in a new run of the app: the service is initialised once a run. */
async function tap(wait = 0) {
  vi.resetModules()
  const { useOneTapSignIn } = await import('./useOneTapSignIn')
  void useOneTapSignIn()()
  await vi.advanceTimersByTimeAsync(wait)
}

it('opens the carrier page when everything is ready, also when iOS takes the key in silence', async () => {
  await tap()
  expect(phone.getLoginToken).toHaveBeenCalledTimes(1)

  phone.platformName.mockReturnValue('ios')
  phone.setAuthSDKInfo.mockReturnValue(never)
  await tap(1499)
  expect(phone.getLoginToken).toHaveBeenCalledTimes(1)
  await vi.advanceTimersByTimeAsync(1)
  expect(phone.getLoginToken).toHaveBeenCalledTimes(2)
})

it('hands the key to an iPhone once more when the first try throws', async () => {
  phone.platformName.mockReturnValue('ios')
  phone.setAuthSDKInfo.mockRejectedValueOnce(new Error('no callback')).mockResolvedValueOnce(undefined)
  await tap()
  expect(phone.getLoginToken).toHaveBeenCalledTimes(1)
})

it.each([
  ['未检测到 SIM 卡', () => phone.checkEnvAvailable.mockResolvedValue({ resultCode: '600007' })],
  ['号码认证密钥无效', () => (phone.aliAuth.androidSecret = ' ')],
  ['一键登录不可用，请使用手机号登录', () => phone.hasOneTap.mockReturnValue(false)],
])('says "%s" when that is why', async (text, spoil) => {
  spoil()
  await tap()
  expect(phone.toast).toHaveBeenCalledWith(expect.stringContaining(text))
  expect(phone.getLoginToken).not.toHaveBeenCalled()
})

it('ignores an environment check that answers after six seconds', async () => {
  let answer: (given: OneTapAnswer) => void = () => undefined
  phone.checkEnvAvailable.mockReturnValue(new Promise((resolve) => (answer = resolve)))
  await tap(6000)
  expect(phone.toast).toHaveBeenCalledWith('一键登录环境检测超时，请使用手机号登录')
  answer(ready)
  await vi.advanceTimersByTimeAsync(0)
  expect(phone.getLoginToken).not.toHaveBeenCalled()
})
