/*
 * Checks how result codes are judged on each platform, with the platform and the panel's answer
 * mocked. Code 2006 tells the two rules apart: it passes on iOS and fails on Android.
 */
import { expect, it, vi } from 'vitest'
import { platformName } from './device'
import { askDevicePanel } from './devicePanel'
import { checkFace } from './faceCheck'

vi.mock('./device', () => ({ platformName: vi.fn() }))
// tellBackend is mocked as well, because checkFace awaits it after code 1000.
vi.mock('./devicePanel', () => ({ askDevicePanel: vi.fn(), tellBackend: vi.fn() }))

it.each([
  ['android', [1000], [1001, 1003, 2003, 2006, 0, undefined]],
  ['ios', [1000, 2006], [1001, 1003, 2002, 2003, undefined]],
] as const)('takes only what means success on %s', async (platform, passed, failed) => {
  vi.mocked(platformName).mockReturnValue(platform)
  const check = (code?: number) => {
    vi.mocked(askDevicePanel).mockResolvedValue({ code })
    return checkFace('1')
  }
  for (const code of passed) expect(await check(code), `${code}`).toBe(true)
  for (const code of failed) expect(await check(code), `${code}`).toBe(false)
})
