import { isOutage } from '@/api/reasonText'

/**
 * A lost answer is no refusal: a second try would add sets, cancel orders or spend cards twice. So without one, what the
 * server has by now tells whether it happened.
 */
export const sendOnce = (call: Promise<unknown>, hasHappened: () => Promise<boolean>) =>
  call.catch(async (reason) => {
    if (!isOutage(reason) || !(await hasHappened().catch(() => false))) throw reason
  })
