import { GroupAdminPermission } from '../../src/utils/codes'
import type { Catalogue } from '../commerce/catalogue'
import { groupGifts, groupGoods, groupShelves } from './goods'
import { linesOf, openOrdersOf, settleOrders } from './orders'
import { findGroupBuy, hasRight } from './staff'

export const groupCatalogue = {
  shopField: 'grouponId',
  ...groupShelves,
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
