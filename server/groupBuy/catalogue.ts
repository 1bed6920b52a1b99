import { GroupAdminPermission } from '../../src/utils/codes'
import type { Catalogue, CategoryRow, GoodsRow, SpecificationRow } from '../commerce/catalogue'
import { sampleCategories, sampleGoods, sampleSpecifications } from '../commerce/sampleShelves'
import { table } from '../core'
import { filledGroupBuys } from './filledGroupBuys'
import { findGroupBuy, roleIn } from './helpers'
import { linesOf, openOrdersOf } from './orders'

export const groupCategories = table<CategoryRow>('groupCategories', () => sampleCategories(filledGroupBuys))
export const groupGoods = table<GoodsRow>('groupGoods', ({ db }) =>
  sampleGoods(filledGroupBuys, db(groupCategories).all()),
)
export const groupSpecifications = table<SpecificationRow>('groupSpecifications', ({ db }) =>
  sampleSpecifications(filledGroupBuys, db(groupGoods).all()),
)

export const groupCatalogue: Catalogue = {
  shopField: 'grouponId',
  categories: groupCategories,
  goods: groupGoods,
  specifications: groupSpecifications,
  leastStock: 0,
  longestName: 25,
  manages: (db, id, user) =>
    roleIn(db, findGroupBuy(db, id), user).auths.some((right) => right === GroupAdminPermission.goods),
  isOrdered: (db, goodsId) =>
    openOrdersOf(db, db(groupGoods).find(goodsId)!.shopId).some(({ id }) =>
      linesOf(db, id).some((line) => line.goodsId === goodsId),
    ),
}
