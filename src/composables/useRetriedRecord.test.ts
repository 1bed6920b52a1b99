import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createApp, effectScope, nextTick, shallowRef } from 'vue'
import { isQuiet } from '@/api/quietly'
import { TransportError, transportCodes } from '@/platform/http'
import { pageKey, type PageHandle } from '@/platform/page/usePage'
import { setAccessToken } from '@/stores/session'
import { useRetriedRecord } from './useRetriedRecord'

vi.mock('@/platform/messages')

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const shown = shallowRef(true)

/** Opens a page whose record is answered like this: with a text, or with what the call is rejected with. */
function open(answers: unknown[], options?: { everyShow: boolean }) {
  const asked: string[] = []
  const begin = Date.now()
  shown.value = true
  const page = createApp({})
  page.provide(pageKey, { shown, retries: new Set() } as unknown as PageHandle)
  const scope = effectScope()
  const load = async () => {
    asked.push(`${(Date.now() - begin) / 1000}${isQuiet() ? '' : ' aloud'}`)
    const answer = await answers.shift()
    if (typeof answer !== 'string') throw answer
    return { data: answer }
  }
  const record = page.runWithContext(() => scope.run(() => useRetriedRecord(load, options)))!
  return { asked, record, close: () => scope.stop() }
}

const wait = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)
async function show(now: boolean) {
  shown.value = now
  await nextTick()
}

const deadLine = new TransportError(transportCodes.interrupted, '')

test('on a dead line a record is asked for until it comes, ever more seldom, only while its page shows, and without a word', async () => {
  const { asked, record, close } = open([...Array.from({ length: 5 }, () => deadLine), '团长'])
  await wait(6)
  expect([record.state.value, ...asked]).toEqual(['failed', '0 aloud', '5'])
  await show(false)
  await wait(20)
  await show(true)
  await wait(40)
  expect([record.data.value, ...asked]).toEqual(['团长', '0 aloud', '5', '26', '31', '41', '61'])
  close()
})

test('an answer that comes after a later request has failed ends nothing: it is not taken any more', async () => {
  const late = new Promise((resolve) => setTimeout(() => resolve('团长'), 9000))
  const { asked, record, close } = open([deadLine, late, deadLine, '团长'])
  await wait(1)
  await show(false)
  await wait(1)
  await show(true)
  await wait(20)
  expect([record.data.value, ...asked]).toEqual(['团长', '0 aloud', '2', '7', '17'])
  close()
})

test('what the server refuses is asked for when the page shows again, but guests are asked once to sign in', async () => {
  const refusal = { code: 403 }
  for (const [token, times] of [
    ['token', 2],
    ['', 1],
  ] as const) {
    setAccessToken(token)
    const { asked, close } = open([refusal, refusal])
    await wait(20)
    await show(false)
    await show(true)
    await wait(20)
    expect([token, asked.length]).toEqual([token, times])
    close()
  }
})
