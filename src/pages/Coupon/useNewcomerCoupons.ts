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

/** A figure that could not be read would pass for an unmet condition: the three come together or not at all. */
async function load() {
  const [coupons, hotScore, invited] = await Promise.all([
    selectSystemDiscountCoupon(),
    getArticleHotScoreSystemDiscountCoupon(),
    getInviteNumberSystemDiscountCoupon(),
  ])
  return { ...coupons, data: { coupons: coupons.data ?? [], hotScore: hotScore.data, invited: invited.data } }
}

/** The coupons that newcomers earn, how far the user is, and claiming one. */
export function useNewcomerCoupons() {
  const { data, state, reason, reload } = useRecord(load)
  const { busy, run } = useBusy()
  const claiming = ref<Id>()

  const tasks = computed(() =>
    (data.value?.coupons ?? []).map((coupon) => {
      const { hotScore, invited } = data.value!
      const condition = Number(coupon.getCondition)
      const reached = Number(condition === couponCondition.hotPost ? hotScore : invited) || 0
      const isFree = condition === couponCondition.free
      return {
        coupon,
        progress: `${isFree ? '' : `${reached}/${coupon.getConditionNum} `}${conditionTexts[condition] ?? ''}`,
        isMet: isFree || reached >= Number(coupon.getConditionNum),
        isClaiming: busy.value && sameId(claiming.value, coupon.id),
      }
    }),
  )

  const isClaimed = ({ id }: SystemDiscountCoupon) =>
    Boolean(data.value?.coupons.find((coupon) => sameId(coupon.id, id))?.isGet)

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

  return { tasks, state, reason, reload, claim }
}
