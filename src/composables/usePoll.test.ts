import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { TransportError, transportCodes } from '@/platform/http'
import { usePoll } from './usePoll'

const toasts = vi.hoisted(() => [] as string[])
vi.mock('@/platform/messages', () => ({ toast: (text: string) => toasts.push(text) }))

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** Runs a poll through the answers: true, or what the call is rejected with. Tells when each was asked, in seconds. */
async function poll(answers: unknown[], outlastsOutages: boolean) {
  const asked: string[] = []
  const begin = Date.now()
  const scope = effectScope()
  const { start } = scope.run(() =>
    usePoll(
      async ({ quiet }) => {
        asked.push(`${(Date.now() - begin) / 1000}${quiet ? ' quiet' : ''}`)
        const answer = answers.shift()
        if (answer !== true) throw answer
        return true
      },
      { outlastsOutages },
    ),
  )!
  void start()
  await vi.advanceTimersByTimeAsync(40000)
  scope.stop()
  return asked
}

const timeout = new TransportError(transportCodes.timeout, 'timeout')

test('a poll that outlasts outages speaks once, asks less often, and ends when it is refused', async () => {
  const answers = [true, timeout, '500', 502, timeout, true, '排队已结束', true]
  expect(await poll(answers, true)).toEqual(['0', '3', '6 quiet', '12 quiet', '21 quiet', '31 quiet', '34'])
  expect(toasts).toEqual(['网络不稳定，正在重试'])
})

test('any other ends with the first failure', async () => {
  expect(await poll([true, '500', true], false)).toEqual(['0', '3'])
})

test('an answer that comes after a new start is known to be late', async () => {
  const answers: (() => void)[] = []
  const shown: number[] = []
  const scope = effectScope()
  const { start } = scope.run(() =>
    usePoll(async ({ isLatest }) => {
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
