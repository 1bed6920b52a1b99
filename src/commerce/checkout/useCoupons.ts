import { inject, provide, shallowRef, type InjectionKey } from 'vue'
import { selectDiscountCoupon, type DiscountCoupon } from '@/api/discountCoupon'
import { isAboutCoupon } from '@/api/refusals'
import type { Id } from '@/utils/sameId'

export interface TakenCoupon extends Pick<DiscountCoupon, 'amount' | 'limitAmount'> {
  id: Id | null
}
export const none: TakenCoupon = { id: null, amount: 0, limitAmount: 0 }

const askKey: InjectionKey<() => Promise<unknown>> = Symbol('coupons')

/**
 * The user's unused coupons of a kind; missing while they are on their way. `drop` puts none where the server has refused
 * one, or every further try would be refused too.
 */
export function useCoupons(query: { userTypes?: number[]; type: number }, drop?: (none: TakenCoupon) => unknown) {
  const coupons = shallowRef<DiscountCoupon[]>()

  async function ask() {
    coupons.value = undefined
    const wanted = { ...query, used: false, page: 1, pageSize: 999 } as const
    const answer = await selectDiscountCoupon(wanted).catch(() => undefined)
    coupons.value = answer?.data ?? []
  }
  void ask()
  provide(askKey, ask)

  function refused(reason: string) {
    if (!isAboutCoupon(reason)) return
    drop?.(none)
    void ask()
  }

  return { coupons, refused }
}

/** Asks for the page's coupons once more: the line may have been down when it came. */
export const useCouponsAgain = () => inject(askKey, undefined)
