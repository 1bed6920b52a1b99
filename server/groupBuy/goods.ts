import type { CategoryRow, GoodsRow, SpecificationRow } from '../commerce/catalogue'
import type { GiftRow } from '../commerce/gifts'
import { sampleCategories, sampleGoods, sampleSpecifications } from '../commerce/sampleShelves'
import { table } from '../core'
import { filledGroupBuys } from './filledGroupBuys'
import { groupBuyNamed } from './groupBuys'

export const groupCategories = table<CategoryRow>('groupCategories', () => sampleCategories(filledGroupBuys))
export const groupGoods = table<GoodsRow>('groupGoods', ({ db }) =>
  sampleGoods(filledGroupBuys, db(groupCategories).all()),
)
export const groupSpecifications = table<SpecificationRow>('groupSpecifications', ({ db }) =>
  sampleSpecifications(filledGroupBuys, db(groupGoods).all()),
)
export const groupShelves = { categories: groupCategories, goods: groupGoods, specifications: groupSpecifications }

export const groupGifts = table<GiftRow>('groupGifts', ({ db }) => {
  const { id: shopId } = groupBuyNamed(db, '星海第三弹徽章拼团')
  const { id: goodsId } = db(groupGoods).filter((row) => row.shopId === shopId && row.gift === 1)[0]!
  return [{ shopId, goodsId, giftCondition: 100 }]
})
