import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createApp, effectScope, shallowRef } from 'vue'
import { isQuiet } from '@/api/quietly'
import { TransportError, transportCodes } from '@/platform/http'
import { pageKey, type PageHandle } from '@/platform/page/usePage'
import { wait } from '@/platform/wait'
import { setAccessToken } from '@/stores/session'
import { useUserStore } from '@/stores/user'
import { usePoll } from './usePoll'

const toasts = vi.hoisted(() => [] as string[])
vi.mock('@/platform/messages', () => ({ toastInTurn: (text: string) => toasts.push(text) }))

beforeEach(() => {
  setActivePinia(createPinia())
  setAccessToken('token')
  toasts.length = 0
  vi.useFakeTimers()
})
afterEach(() => void vi.useRealTimers())

/**
 * Runs a poll through the answers: true, seconds until it comes, or what the call is rejected with. Tells when each was
 * asked, in seconds.
 */
async function poll(answers: unknown[]) {
  const asked: string[] = []
  const begin = Date.now()
  const scope = effectScope()
  const { start, failure } = scope.run(() =>
    usePoll(async () => {
      asked.push([(Date.now() - begin) / 1000, failure.value, isQuiet() ? '' : 'aloud'].join(' ').trim())
      const answer = answers.shift()
      if (answer === 'signed out') useUserStore().logout()
      if (typeof answer === 'number') await wait(answer * 1000)
      else if (answer !== true) throw answer
      return true
    }),
  )!
  void start()
  await vi.advanceTimersByTimeAsync(40000)
  scope.stop()
  return asked
}

const timeout = new TransportError(transportCodes.timeout, 'timeout')

test('a poll goes on after every failure, less often, speaks once, and says why nothing comes', async () => {
  const unsteady = '网络不稳定，正在重试'
  expect(await poll([true, timeout, '500', '系统繁忙', timeout, true, true, true])).toEqual([
    '0  aloud',
    '3  aloud',
    `6 ${unsteady}`,
    `12 ${unsteady}`,
    '21 系统繁忙',
    `31 ${unsteady}`,
    '34  aloud',
    '37  aloud',
    '40  aloud',
  ])
  expect(toasts).toEqual([unsteady])
})

test('a lost answer costs a moment, a slow one counts and is told once', async () => {
  const unsteady = '网络不稳定，正在重试'
  expect(await poll([true, 1000, true, 12, 12])).toEqual([
    '0  aloud',
    '3  aloud',
    `16 ${unsteady}`,
    '19  aloud',
    // The answer to the question before has come at 31.
    '32',
  ])
  expect(toasts).toEqual([unsteady, unsteady])
})

test('whoever has started it hears of a slow answer as of any other', async () => {
  const scope = effectScope()
  const { start } = scope.run(() => usePoll(async () => (await wait(12_000), true)))!
  const came = start()
  await vi.advanceTimersByTimeAsync(12_000)
  expect(await came).toBe(true)
  scope.stop()
})

test('nobody asks on for who is no longer signed in', async () => {
  expect(await poll([true, 'signed out', true])).toHaveLength(2)
})

test('an answer that comes after a new start is known to be late', async () => {
  const answers: (() => void)[] = []
  const shown: number[] = []
  const scope = effectScope()
  const { start } = scope.run(() =>
    usePoll(async (isLatest) => {
      const number = answers.length
      await new Promise<void>((resolve) => answers.push(resolve))
      if (isLatest()) shown.push(number)
      return true
    }),
  )!
  void start()
  void start()
  answers[1]!()
  await vi.advanceTimersByTimeAsync(0)
  answers[0]!()
  await vi.advanceTimersByTimeAsync(0)
  expect(shown).toEqual([1])
  scope.stop()
})

test('nobody asks while the page is covered; when it shows again it asks at once, whatever is still on its way', async () => {
  const shown = shallowRef(true)
  const app = createApp({}).provide(pageKey, { shown } as unknown as PageHandle)
  const scope = effectScope()
  let asked = 0
  const answers = [true, true, new Promise<boolean>(() => {}), true, true]
  const { start } = app.runWithContext(() => scope.run(() => usePoll(async () => answers[asked++]!))!)
  const after = async (ms: number, show = shown.value) => {
    shown.value = show
    await vi.advanceTimersByTimeAsync(ms)
    return asked
  }
  void start()
  expect([await after(4000), await after(60_000, false), await after(0, true)]).toEqual([2, 2, 3])
  // This one is never answered.
  expect([await after(60_000, false), await after(0, true), await after(3000)]).toEqual([3, 4, 5])
  scope.stop()
})
