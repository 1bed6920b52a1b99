import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { sendHeartbeat as beat } from '@/api/signIn'
import { appShown } from '@/platform/app'
import { removeAccessToken, setAccessToken } from '@/stores/session'
import { startHeartbeat, stopHeartbeat } from './heartbeat'

vi.mock('@/api/signIn')

beforeEach(() => {
  vi.useFakeTimers()
  vi.resetAllMocks()
  vi.mocked(beat).mockRejectedValue('no network')
  vi.spyOn(console, 'log').mockImplementation(() => undefined)
  appShown.value = true
  setAccessToken('a')
})
afterEach(() => {
  stopHeartbeat()
  vi.useRealTimers()
})

it('beats at once and every 30 s, however often it is started and whatever fails', async () => {
  startHeartbeat()
  startHeartbeat()
  expect(beat).toHaveBeenCalledTimes(1)
  await vi.advanceTimersByTimeAsync(90_000)
  expect(beat).toHaveBeenCalledTimes(4)
})

it('beats neither in the background nor without a login', async () => {
  appShown.value = false
  startHeartbeat()
  expect(beat).not.toHaveBeenCalled()

  appShown.value = true
  startHeartbeat()
  removeAccessToken()
  await vi.advanceTimersByTimeAsync(90_000)
  expect(beat).toHaveBeenCalledTimes(1)
})
