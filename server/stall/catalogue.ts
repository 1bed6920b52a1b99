import { GroupAdminPermission } from '../../src/utils/codes'
import type { Catalogue } from '../commerce/catalogue'
import { stallGifts, stallGoods, stallShelves } from './goods'
import { openOrdersOf } from './orders'
import { settleStalls } from './queue'
import { findStall, hasRight } from './staff'

export const stallCatalogue = {
  shopField: 'boothId',
  ...stallShelves,
  gifts: stallGifts,
  leastStock: 1,
  // No page limits a price or a stock here. Up to these, sums stay exact.
  mostYuan: 999_999_999.99,
  mostPieces: 999_999_999,
  longestName: 500,
  hasGiftFlag: true,
  batchesSpecified: true,
  settle: (town) => settleStalls(town),
  isOrdered: (db, goodsId) =>
    openOrdersOf(db, db(stallGoods).find(goodsId)!.shopId).some(({ lines }) =>
      lines.some((line) => line.goodsId === goodsId),
    ),
  manages: (db, id, user) => hasRight(db, findStall(db, id), user, GroupAdminPermission.goods),
} satisfies Catalogue
