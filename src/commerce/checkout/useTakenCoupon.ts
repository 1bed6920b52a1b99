import type { Ref } from 'vue'
import { toastInTurn } from '@/platform/messages'
import { plainYuan, toFen, type Fen } from '@/utils/money'
import type { Id } from '@/utils/sameId'
import { none, type TakenCoupon } from './useCoupons'

interface Payable {
  couponId?: Id | null
  couponAmount?: number | string | null
}

/** The coupon that the reader puts on what they pay for. */
export function useTakenCoupon(payable: Ref<Payable | undefined>) {
  let from: Fen = 0
  function takeCoupon({ id: couponId, amount: couponAmount, limitAmount }: TakenCoupon) {
    from = toFen(limitAmount)
    Object.assign(payable.value!, { couponId, couponAmount })
  }

  /** The sum that it counts for has changed. */
  function checkCoupon(sum: Fen) {
    if (sum >= from) return
    toastInTurn(`未满¥${plainYuan(from)}，已取消使用优惠券`)
    takeCoupon(none)
  }

  return { takeCoupon, checkCoupon }
}
