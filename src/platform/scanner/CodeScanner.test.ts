// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { scanCode, type CodeKind } from '.'

/**
 * The factory of `vi.mock` runs before the rest of this module, so the mock it closes over has to
 * be hoisted as well.
 */
const { start } = vi.hoisted(() => ({ start: vi.fn() }))
vi.mock('./browserReader', () => ({ createReader: async () => ({ start, stop: () => {} }) }))

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const site = 'https://pellu.example'
const own = '{"type":"group","groupId":1}'
const another = '{"type":"userInfo","userId":"1"}'

/** What the scanner answers when the camera sees these codes, one picture after the other, and after how long. */
async function scan(pictures: string[][], kinds?: CodeKind[]) {
  // Without the reset, `lastCall` could still hold the previous test's call, and the wait below
  // would end before this scanner has started.
  start.mockReset()
  const answer = scanCode({ kinds })
  await vi.waitUntil(() => start.mock.lastCall)
  const [, found] = start.mock.lastCall!
  const begun = Date.now()
  for (const texts of pictures) {
    found(texts)
    // The clock is faked, so each picture lasts exactly 200 ms: three pictures put `waited` at 600
    // or more.
    await vi.advanceTimersByTimeAsync(200)
  }
  // Not awaited: it lets any waiting that is left in the scanner run out while the next line waits
  // for the answer.
  void vi.runAllTimersAsync()
  return { text: await answer, waited: Date.now() - begun }
}

test.each<[string, string[][], string, CodeKind[]?]>([
  ['the app’s own code beside a web address', [[site, own]], own],
  ['one that shows later than the address', [[site], [site], [site, own]], own],
  ['a foreign code alone', [[site], [site]], site],
  ['the first of two own codes', [[own, another]], own],
])('a camera finds %s', async (_, pictures, expected) => {
  expect((await scan(pictures)).text).toBe(expected)
})

test('the bar code of a parcel keeps nobody waiting', async () => {
  // 200 is the single step that `scan` makes for one picture, so the scanner added no waiting of
  // its own.
  expect(await scan([['SF1234567']], ['bar'])).toEqual({ text: 'SF1234567', waited: 200 })
})

test.each([
  [new DOMException('', 'NotAllowedError'), '无法使用摄像头，请在系统设置中允许'],
  [new DOMException('', 'NotFoundError'), '无法使用摄像头'],
])('a camera that does not start: %s', async (error, hint) => {
  vi.spyOn(console, 'warn').mockReturnValue()
  start.mockReset().mockRejectedValue(error)
  const answer = scanCode()
  await vi.waitUntil(() => document.querySelector('.code-scanner p')?.textContent === hint)
  // A failed camera leaves the scanner open with its hint; the promise settles only by this click,
  // and without a text.
  document.querySelector<HTMLElement>('.code-scanner button')!.click()
  expect(await answer).toBeUndefined()
})
