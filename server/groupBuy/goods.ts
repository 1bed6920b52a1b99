import type { CategoryRow, GoodsRow, SpecificationRow } from '../commerce/catalogue'
import type { GiftRow } from '../commerce/gifts'
import { sampleCategories, sampleGoods, sampleSpecifications, type FilledShop } from '../commerce/sampleShelves'
import { table } from '../core'
import { groupBuyNamed, sampleGroupBuys } from './groupBuys'
import { shelves } from './sampleShelves'

/** Whatever has become of them since, the town's first group-buys sell what their titles promised. */
const filled: FilledShop[] = sampleGroupBuys.map(({ title, type }, index) => ({
  shopId: index + 1,
  shelves: shelves[title] ?? (type ? [] : [{ goods: [] }]),
}))

export const groupCategories = table<CategoryRow>('groupCategories', () => sampleCategories(filled))
export const groupGoods = table<GoodsRow>('groupGoods', ({ db }) => sampleGoods(filled, db(groupCategories).all()))
export const groupSpecifications = table<SpecificationRow>('groupSpecifications', ({ db }) =>
  sampleSpecifications(filled, db(groupGoods).all()),
)
export const groupShelves = { categories: groupCategories, goods: groupGoods, specifications: groupSpecifications }

export const groupGifts = table<GiftRow>('groupGifts', ({ db }) => {
  const { id: shopId } = groupBuyNamed(db, '星海第三弹徽章拼团')
  const { id: goodsId } = db(groupGoods).filter((row) => row.shopId === shopId && row.gift === 1)[0]!
  return [{ shopId, goodsId, giftCondition: 100 }]
})
