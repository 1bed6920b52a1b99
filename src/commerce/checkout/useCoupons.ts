import { inject, provide, shallowRef, type InjectionKey } from 'vue'
import { selectDiscountCoupon, type DiscountCoupon } from '@/api/discountCoupon'
import { quietly } from '@/api/quietly'
import { isAboutCoupon } from '@/api/refusals'
import { sameId, type Id } from '@/utils/sameId'

export interface TakenCoupon extends Pick<DiscountCoupon, 'amount' | 'limitAmount'> {
  id: Id | null
}
export const none: TakenCoupon = { id: null, amount: 0, limitAmount: 0 }

const askKey: InjectionKey<() => Promise<unknown>> = Symbol('coupons')

interface Payable {
  couponId?: Id | null
}

/**
 * The user's unused coupons of a kind; missing while they are on their way. `drop` takes one that the server accepts no
 * more off what `payables` holds, the last choice first: every further try would be refused too.
 */
export function useCoupons<One extends Payable>(
  query: { userTypes?: number[]; type: number },
  payables: () => readonly (One | undefined)[] = () => [],
  drop: (none: TakenCoupon, from: One) => unknown = () => {},
) {
  const coupons = shallowRef<DiscountCoupon[]>()
  const dropFrom = (lost: One[]) => lost.forEach((one) => drop(none, one))
  const withCoupon = () => payables().filter((one): one is One => !!one?.couponId)

  /** All that have ever been on offer here: the list of now may have failed to come. */
  const known = new Set<string>()
  async function ask() {
    coupons.value = undefined
    const wanted = { ...query, used: false, page: 1, pageSize: 999 } as const
    const answer = await selectDiscountCoupon(wanted).catch(() => undefined)
    coupons.value = answer?.data ?? []
    for (const { id } of coupons.value) known.add(String(id))
    return answer && coupons.value
  }
  void ask()
  provide(askKey, ask)

  /** The server has refused an order. Not each says so where it is about a coupon. */
  async function refused(reason: string) {
    if (isAboutCoupon(reason)) {
      const taken = withCoupon()
      // One that was put on several orders stays on the last: this is how it moves from one to another.
      const repeated = taken.filter(({ couponId }, at) => taken.findIndex((one) => sameId(one.couponId, couponId)) < at)
      dropFrom(repeated.length ? repeated : taken)
    }
    const left = await quietly(ask)
    if (!left) return
    const isSpent = ({ couponId }: Payable) => !left.some(({ id }) => sameId(id, couponId))
    // A saved parcel may bear one that was spent on itself, and was never listed here.
    dropFrom(withCoupon().filter((one) => known.has(String(one.couponId)) && isSpent(one)))
  }

  return { coupons, refused }
}

/** Asks for the page's coupons once more: the line may have been down when it came. */
export const useCouponsAgain = () => inject(askKey, undefined)
