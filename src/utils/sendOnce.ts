import { quietly } from '@/api/quietly'
import { isOutage, mayBeDone } from '@/api/reasonText'

/**
 * A lost answer is no refusal: a second try would add sets, cancel orders or spend cards twice. So without one, what the
 * server has by now tells whether it happened.
 */
export const sendOnce = (call: Promise<unknown>, hasHappened: () => Promise<boolean>) =>
  call.catch(async (reason) => {
    if (!isOutage(reason) || !(await hasHappened().catch(() => false))) throw reason
  })

/** For what is the same when it is done twice, as a follow or a block: without an answer it is sent again. */
export const sendAgain = <Answer>(call: () => Promise<Answer>) =>
  call().catch((reason) => {
    if (!mayBeDone(reason)) throw reason
    return call()
  })

/**
 * For a button that makes something new at each tap, with nothing written in it (for that there is `createOnce`). `find`
 * looks for what this tap may have made without an answer; where the line is too bad even for that, the next tap looks
 * before it sends. It is the same thing under the same `name`.
 */
export function eachTapOnce<Made>() {
  const lost = new Map<string, () => Promise<Made | undefined>>()

  return async (make: () => Promise<Made>, find: () => Promise<Made | undefined>, name = ''): Promise<Made> => {
    const made = await lost.get(name)?.()
    lost.delete(name)
    if (made) return made
    return make().catch(async (reason) => {
      if (!mayBeDone(reason)) throw reason
      lost.set(name, find)
      const found = await quietly(find).catch(() => undefined)
      if (!found) throw reason
      lost.delete(name)
      return found
    })
  }
}
