import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { emitAppEvent, onAppEvent } from '@/platform/events'
import { createListeners } from '@/utils/socket/listeners'
import { useDeadline } from './useDeadline'
import { usePoll } from './usePoll'
import { useSocketEvent } from './useSocketEvent'

const socket = createListeners()
vi.mock('@/utils/socket', () => ({
  onSocketEvent: (...wanted: Parameters<typeof socket.add>) => socket.add(...wanted),
}))

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const second = 1000
const wait = () => vi.advanceTimersByTimeAsync(second)

test.each<[name: string, listen: (heard: () => void) => unknown, happen: () => unknown]>([
  ['onAppEvent', (heard) => onAppEvent('place-changed', heard), () => emitAppEvent('place-changed')],
  ['useSocketEvent', (heard) => useSocketEvent('new_message', heard), () => socket.dispatch('new_message')],
  ['usePoll', (heard) => usePoll(async () => (heard(), true), second).start(), wait],
  ['useDeadline', (heard) => useDeadline(() => Date.now() + second, heard), wait],
])('%s calls nobody whose page has gone', async (_, listen, happen) => {
  const [staying, leaving] = [vi.fn(), vi.fn()]
  const [stays, leaves] = [effectScope(), effectScope()]
  stays.run(() => listen(staying))
  leaves.run(() => listen(leaving))
  await vi.advanceTimersByTimeAsync(0)
  leaves.stop()
  for (const heard of [staying, leaving]) heard.mockClear()
  await happen()
  expect([staying.mock.calls.length, leaving.mock.calls.length]).toEqual([1, 0])
  stays.stop()
})
