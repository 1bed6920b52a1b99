import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { TransportError, transportCodes } from '@/platform/http'
import { setAccessToken } from '@/stores/session'
import { useStallCode } from './useStallCode'

const server = vi.hoisted(() => ({ answer: async (): Promise<unknown> => undefined }))
vi.mock('@/api/booth', () => ({
  getDynamicQrCodeBooth: () => server.answer(),
  generateCodeBooth: () => server.answer(),
}))
vi.mock('@/platform/messages')

const give = (code: string) => (server.answer = vi.fn(async () => ({ data: { id: 7, type: 2, code } })))
const breakLine = () => (server.answer = () => Promise.reject(new TransportError(transportCodes.timeout, 'timeout')))

beforeEach(() => {
  setActivePinia(createPinia())
  setAccessToken('token')
  vi.useFakeTimers()
})
afterEach(() => void vi.useRealTimers())

test('no dynamic code is shown that nobody could use, and the next one comes by itself', async () => {
  const scope = effectScope()
  give('first')
  const { text, failure } = scope.run(() => useStallCode(7, '2'))!
  await vi.advanceTimersByTimeAsync(0)
  expect(text.value).toBe('{"orderType":"stall","id":7,"type":2,"code":"first"}')

  breakLine()
  await vi.advanceTimersByTimeAsync(29_000)
  expect(text.value).toContain('first')
  await vi.advanceTimersByTimeAsync(1_000)
  expect(text.value).toBe('')

  give('second')
  await vi.advanceTimersByTimeAsync(10_000)
  expect(text.value).toContain('second')

  // The phone's clock is set back.
  vi.setSystemTime(Date.now() - 3600_000)
  give('later')
  await vi.advanceTimersByTimeAsync(4_000)
  expect(text.value).toContain('later')

  // One refusal must not leave the table without a code, and the seller reads what is wrong.
  server.answer = () => Promise.reject('服务器繁忙')
  await vi.advanceTimersByTimeAsync(40_000)
  expect([text.value, failure.value]).toEqual(['', '服务器繁忙'])
  give('third')
  await vi.advanceTimersByTimeAsync(10_000)
  expect(text.value).toContain('third')
  scope.stop()
})

test('the code of a table is asked for until it comes, and then stays', async () => {
  const scope = effectScope()
  breakLine()
  const { text } = scope.run(() => useStallCode(7, '1'))!
  await vi.advanceTimersByTimeAsync(1_000)
  expect(text.value).toBe('')
  const answer = give('printed')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(text.value).toContain('printed')
  expect(answer).toHaveBeenCalledOnce()
  scope.stop()
})
