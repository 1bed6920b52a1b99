import { table } from '../core'
import { groupGoods } from './catalogue'
import { groupBuyNamed } from './groupBuys'

/** What a group-buy gives with orders from an amount on; one a group-buy. */
export interface GroupGiftRow {
  id: number
  grouponId: number
  goodsId: number
  /** Whole yuan. */
  giftCondition: number
}

export const groupGifts = table<GroupGiftRow>('groupGifts', ({ db }) => {
  const groupBuy = groupBuyNamed(db, '星海第三弹徽章拼团')
  const gift = db(groupGoods).filter((row) => row.shopId === groupBuy.id && row.gift === 1)[0]!
  return [{ grouponId: groupBuy.id, goodsId: gift.id, giftCondition: 100 }]
})
