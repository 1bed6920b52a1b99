import { expect, test } from 'vitest'
import { TransportError, transportCodes } from '@/platform/http'
import { eachTapOnce } from './sendOnce'

const lost = new TransportError(transportCodes.interrupted, 'no answer')

test('what a tap may have made without an answer is looked for, and made again only when it is not there', async () => {
  const there: number[] = []
  const once = eachTapOnce<number>()
  let [answers, canLook] = [false, false]
  const tap = () =>
    once(
      async () => {
        there.push(there.length + 1)
        if (!answers) throw lost
        return there.length
      },
      async () => {
        if (!canLook) throw lost
        return there[there.length - 1]
      },
    )
  await expect(tap()).rejects.toBe(lost)
  // Nor is anything sent as long as nobody can look.
  await expect(tap()).rejects.toBe(lost)
  expect(there).toEqual([1])
  canLook = true
  expect([await tap(), there.length]).toEqual([1, 1])

  // Who taps again on purpose gets another one.
  answers = true
  expect([await tap(), await tap()]).toEqual([2, 3])
  there.pop()
  answers = false
  expect(await tap()).toBe(3)
})
