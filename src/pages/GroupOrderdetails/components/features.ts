/*
 * Turns the settings of a group-buy, and its gift if there is one, into the features to display.
 * Each entry of the array is a condition joined to the feature it brings in; a condition that
 * fails leaves a falsy value, which the last step filters out. The order of the array is thus the
 * order of the result.
 */
import type { Groupon } from '@/api/groupon'
import type { GrouponGift } from '@/api/grouponGift'
import type { Feature } from '@/commerce/front/FeatureGrid.vue'
import { storageFee } from '@/utils/codes'
import { getCodeLabel } from '@/utils/codeTable'

const hint = '/static/images/group/info-circle.png'

/** What holds for whoever orders in a group-buy. */
export function featuresOf(groupBuy: Groupon, gift: GrouponGift | undefined): Feature[] {
  const { payType, payPercent, giftType, stockpileType, stockpileLimit, stockpilePrice } = groupBuy
  const { shipType, preemptionType, grouponMemberConfig } = groupBuy
  // Used only in the entry that needs a truthy shipType, so whatever the lookup gives for 0 or a
  // missing code is not shown.
  const delivery = getCodeLabel('GroupCommodityDeliveryMethod', shipType)
  // A missing payType matches neither payment entry, as both compare strictly. A gift is listed
  // whatever giftType holds, which only decides on its short label.
  const features: (Feature | false | undefined)[] = [
    payType === 1 && {
      picture: '/static/images/group/coupon.png',
      short: '定尾',
      title: '定尾',
      text: `固定比例,下单整单总价的${payPercent ?? 0}%`,
    },
    payType === 0 && {
      picture: '/static/images/group/coupon.png',
      short: '全款',
      title: '全款',
      text: '下单付款为商品全款',
    },
    gift && {
      picture: '/static/images/group/gift.png',
      short: giftType === 1 ? '有满赠' : undefined,
      title: '有满赠',
      text: `满额赠送,单笔订单下单满${gift.giftCondition}元,赠送商品“${gift.goodsName}”X1`,
    },
    stockpileType === storageFee.afterDays && {
      picture: hint,
      short: '囤货限制',
      title: '囤货限制',
      text: `团员在本商品团长处,囤货超过${stockpileLimit ?? 0}天计算,每天${stockpilePrice ?? 0}元/件`,
    },
    Boolean(shipType) && {
      picture: '/static/images/group/map.png',
      short: delivery,
      titlePicture: hint,
      title: delivery,
      text: `截团后，拼团商品统一由${delivery}`,
    },
    Boolean(preemptionType) && {
      picture: '/static/images/group/chat.png',
      short: '优先购买',
      titlePicture: hint,
      title: '优先购买',
      text: '开团后规定时间内，仅限优先人员下单，优先期结束 后，其他团员才可以下单',
    },
    grouponMemberConfig === 1 && {
      picture: '/static/images/group/lock.png',
      short: '下单后禁止...',
      titlePicture: hint,
      title: '购买限制',
      text: '下单后不可以取消订单',
    },
  ]
  return features.filter((feature) => Boolean(feature)) as Feature[]
}
