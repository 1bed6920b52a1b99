import { GroupAdminPermission, storeState } from '../../src/utils/codes'
import type { Catalogue } from '../commerce/catalogue'
import { storeGoods, storeShelves } from './goods'
import { openOrdersOf, settleStoreOrders } from './orders'
import { findStore, hasRight } from './staff'

export const storeCatalogue = {
  shopField: 'storeId',
  ...storeShelves,
  leastStock: 0,
  mostYuan: 99999.99,
  mostPieces: 99999,
  longestName: 100,
  isWeighed: true,
  manages: (db, id, user) => hasRight(db, findStore(db, id), user, GroupAdminPermission.goods),
  settle: (town) => settleStoreOrders(town),
  isOrdered: (db, goodsId) =>
    openOrdersOf(db, db(storeGoods).find(goodsId)!.shopId).some(({ lines }) =>
      lines.some((line) => line.goodsId === goodsId),
    ),
  hasClosed: (db, id) => (findStore(db, id).status === storeState.ended ? '店铺已结束，商品不能再修改' : undefined),
} satisfies Catalogue
