import { GroupAdminPermission } from '../../src/utils/codes'
import type { Catalogue, CategoryRow, GoodsRow, SpecificationRow } from '../commerce/catalogue'
import type { GiftRow } from '../commerce/gifts'
import { sampleCategories, sampleGoods, sampleSpecifications } from '../commerce/sampleShelves'
import { table } from '../core'
import { filledGroupBuys } from './filledGroupBuys'
import { groupBuyNamed } from './groupBuys'
import { findGroupBuy, hasRight } from './staff'
import { linesOf, openOrdersOf, settleOrders } from './orders'
import { soldInTown } from './sampleOrders'

export const groupCategories = table<CategoryRow>('groupCategories', () => sampleCategories(filledGroupBuys))
export const groupGoods = table<GoodsRow>('groupGoods', ({ db }) =>
  sampleGoods(filledGroupBuys, db(groupCategories).all()).map((row) => ({
    ...row,
    sold: soldInTown(findGroupBuy(db, row.shopId).title, row.name),
  })),
)
export const groupSpecifications = table<SpecificationRow>('groupSpecifications', ({ db }) =>
  sampleSpecifications(filledGroupBuys, db(groupGoods).all()),
)

export const groupGifts = table<GiftRow>('groupGifts', ({ db }) => {
  const { id: shopId } = groupBuyNamed(db, '星海第三弹徽章拼团')
  const { id: goodsId } = db(groupGoods).filter((row) => row.shopId === shopId && row.gift === 1)[0]!
  return [{ shopId, goodsId, giftCondition: 100 }]
})

export const groupCatalogue = {
  shopField: 'grouponId',
  categories: groupCategories,
  goods: groupGoods,
  specifications: groupSpecifications,
  gifts: groupGifts,
  leastStock: 0,
  mostYuan: 99999.99,
  mostPieces: 99999,
  longestName: 25,
  isOrderedAnew: true,
  isWeighed: true,
  hasBundles: true,
  manages: (db, id, user) => hasRight(db, findGroupBuy(db, id), user, GroupAdminPermission.goods),
  settle: (town) => settleOrders(town),
  isOrdered: (db, goodsId) =>
    openOrdersOf(db, db(groupGoods).find(goodsId)!.shopId).some(({ id }) =>
      linesOf(db, id).some((line) => line.goodsId === goodsId),
    ),
} satisfies Catalogue
