import { computed, ref } from 'vue'
import { toastTimeout } from '@/api/reasonText'
import {
  getArticleHotScoreSystemDiscountCoupon,
  getDiscountCouponSystemDiscountCoupon,
  getInviteNumberSystemDiscountCoupon,
  selectSystemDiscountCoupon,
  type SystemDiscountCoupon,
} from '@/api/systemDiscountCoupon'
import { useBusy } from '@/composables/useBusy'
import { useRecord } from '@/composables/useRecord'
import { toast } from '@/platform/messages'
import { couponCondition } from '@/utils/codes'
import { sameId, type Id } from '@/utils/sameId'

const conditionTexts = ['进入活动页即可直接领取', '发布动态达到一定热度即可领取', '邀请新用户即可领取']

/** How a coupon's condition stands, or how far that is known. */
export type Standing = 'met' | 'unmet' | 'loading' | 'failed'

/** The coupons that newcomers earn, how far the user is, and claiming one. */
export function useNewcomerCoupons() {
  const { data: coupons, state, reason, reload } = useRecord(selectSystemDiscountCoupon)
  const hotScore = useRecord(getArticleHotScoreSystemDiscountCoupon)
  const invited = useRecord(getInviteNumberSystemDiscountCoupon)
  const { busy, run } = useBusy()
  const claiming = ref<Id>()

  /** What a coupon's condition is measured by; nothing for the one that comes free. */
  function figureOf({ getCondition }: SystemDiscountCoupon) {
    if (getCondition === couponCondition.free) return undefined
    return getCondition === couponCondition.hotPost ? hotScore : invited
  }

  /** Without its figure a condition would pass for unmet. */
  function standingOf(coupon: SystemDiscountCoupon): { standing: Standing; count?: string } {
    const figure = figureOf(coupon)
    if (!figure) return { standing: 'met' }
    if (figure.state.value !== 'ready') return { standing: figure.state.value }
    const reached = Number(figure.data.value)
    const needed = Number(coupon.getConditionNum)
    return { standing: reached >= needed ? 'met' : 'unmet', count: `${reached}/${needed} ` }
  }

  const tasks = computed(() =>
    (coupons.value ?? []).map((coupon) => {
      const { standing, count = '' } = standingOf(coupon)
      const progress = count + (conditionTexts[coupon.getCondition] ?? '')
      return { coupon, standing, progress, isClaiming: busy.value && sameId(claiming.value, coupon.id) }
    }),
  )

  const isClaimed = ({ id }: SystemDiscountCoupon) =>
    Boolean(coupons.value?.find((coupon) => sameId(coupon.id, id))?.isGet)

  const claim = (coupon: SystemDiscountCoupon) =>
    run(async () => {
      claiming.value = coupon.id
      try {
        await getDiscountCouponSystemDiscountCoupon(coupon)
        coupon.isGet = true
      } catch (error) {
        // The answer may be lost and the coupon claimed all the same.
        await reload()
        if (!isClaimed(coupon)) return toastTimeout(error)
      }
      toast('领取成功')
    })

  const readFigure = (coupon: SystemDiscountCoupon) => figureOf(coupon)?.reload()
  const refresh = () => Promise.all([reload(), hotScore.reload(), invited.reload()])

  return { tasks, state, reason, reload, refresh, readFigure, claim }
}
