/*
 * Checks how the sheet reacts when what it asks for changes while it is open, and how a tap on
 * "paid" leads on to the proofs. Each sheet lives in an effect scope that is stopped after its
 * test, so no watcher reaches the next one; the toast text is shared and therefore cleared.
 */
import { effectScope, nextTick, shallowRef } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { toastText } from '@/platform/messages'
import { useCodesSheet } from './useCodesSheet'

vi.mock('@/utils/socket', () => ({ onSocketEvent: () => () => {} }))

const [unpaid, restDue, cancelled] = [0, 2, 9]
const asked = { status: unpaid, due: 3500 as number | undefined }

let scope: ReturnType<typeof effectScope>
beforeEach(() => {
  vi.useFakeTimers()
  toastText.value = ''
  scope = effectScope()
})
afterEach(() => {
  scope.stop()
  vi.useRealTimers()
})

/** A sheet that is open for something which is this when it is read again; nothing where no answer comes. */
function open(now?: typeof asked) {
  // Replaced as a whole by a new reading, which is what sets off the sheet's watcher. Without
  // `now` the reading never settles, so only the sheet's own patience can end the wait.
  const shown = shallowRef(asked)
  const sheet = scope.run(() =>
    useCodesSheet({
      status: () => shown.value.status,
      due: () => shown.value.due,
      follow: () => (now ? Promise.resolve(void (shown.value = now)) : new Promise(() => {})),
      ended: (isSameStatus) => (isSameStatus ? '未到日期' : '已变'),
    }),
  )!
  sheet.isOpen.value = true
  return { sheet, showProofs: vi.fn(), read: () => (shown.value = now!) }
}

// Each case runs twice: first the news comes by itself, then it comes through the user's tap. With
// the rest due, the sum is still 3500 but the status goes from 0 to 2, and that alone closes the
// sheet.
test.each([
  { name: 'all as it was', now: asked, leadsToProofs: true, says: '' },
  { name: 'another sum', now: { ...asked, due: 4000 }, leadsToProofs: true, says: '金额已变动，请核对' },
  { name: 'it is over', now: { status: cancelled, due: undefined }, leadsToProofs: false, says: '已变' },
  { name: 'the rest, as high as the deposit', now: { ...asked, status: restDue }, leadsToProofs: false, says: '已变' },
  { name: 'not due yet', now: { ...asked, due: undefined }, leadsToProofs: false, says: '未到日期' },
])('who has paid by code, and finds: $name', async ({ now, leadsToProofs, says }) => {
  const told = open(now)
  told.read()
  // The watcher runs only after the tick.
  await nextTick()
  expect([told.sheet.isOpen.value, toastText.value]).toEqual([leadsToProofs, says])

  toastText.value = ''
  const { sheet, showProofs } = open(now)
  await sheet.prove(showProofs)
  expect([sheet.isOpen.value, showProofs.mock.calls.length, toastText.value]).toEqual([false, +leadsToProofs, says])
})

test('without an answer it still leads to the proofs, once', async () => {
  const { sheet, showProofs } = open()
  const taps = [sheet.prove(showProofs), sheet.prove(showProofs)]
  // After 1000 ms the patience of 5000 ms still holds; the next 10000 ms go past it. The second
  // tap opens no second proof.
  await vi.advanceTimersByTimeAsync(1000)
  expect([sheet.isReading.value, showProofs.mock.calls.length]).toEqual([true, 0])
  await vi.advanceTimersByTimeAsync(10_000)
  await Promise.all(taps)
  expect([sheet.isOpen.value, sheet.isReading.value, showProofs.mock.calls.length]).toEqual([false, false, 1])
})
