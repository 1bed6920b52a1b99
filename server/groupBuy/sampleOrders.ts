import { collection, groupOrderState, paymentKind, paymentState } from '../../src/utils/codes'
import { tradeNumber } from '../commerce/payments'
import type { Seed } from '../core'
import { personNamed } from '../world/people'
import { groupGoods } from './catalogue'
import { groupBuyNamed } from './groupBuys'

export const sharedGroupBuy = '星海第三弹徽章拼团'

/** Who brought whom to it, and how many sheets of stickers each of them took. */
export const sharers: Record<string, Record<string, number>> = {
  小明明: { 小鹿: 1, 阿圆: 2, 七七同学: 1 },
  青柠汽水: { 木木不困: 3, 糯米团子: 1 },
  星野咕咕: { 海盐芝士: 2 },
}

const purchases = Object.values(sharers).flatMap((buyers, share) =>
  Object.entries(buyers).map(([buyer, quantity]) => ({ buyer, quantity, shareId: share + 1 })),
)

const hour = 3600_000

const goodsIn = ({ db }: Seed) => {
  const { id } = groupBuyNamed(db, sharedGroupBuy)
  return db(groupGoods).filter((row) => row.shopId === id && row.name === '星轨贴纸')[0]!
}

export const sampleOrders = ({ db, now }: Seed) =>
  purchases.map(({ buyer, shareId }, index) => ({
    orderNo: tradeNumber(now - (index + 3) * hour, 100001 + index),
    userId: personNamed(db, buyer).id,
    grouponId: groupBuyNamed(db, sharedGroupBuy).id,
    status: groupOrderState.paid,
    paymentType: collection.platform,
    remark: '',
    shareId,
    time: now - (index + 3) * hour,
  }))

export const sampleLines = (seed: Seed) =>
  purchases.map(({ quantity }, index) => {
    const { id: goodsId, name, filePath, price = 0 } = goodsIn(seed)
    return { orderId: index + 1, goodsId, name, specName: '', filePath, price, quantity, gift: 0 }
  })

export const sampleNodes = (seed: Seed) =>
  purchases.map(({ quantity }, index) => ({
    ...{ orderId: index + 1, type: paymentKind.full, status: paymentState.paid },
    ...{ amount: goodsIn(seed).price! * quantity, discount: 0, paidAt: seed.now - (index + 3) * hour },
  }))
