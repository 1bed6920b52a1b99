import { GroupAdminPermission, storeState } from '../../src/utils/codes'
import type { Catalogue, CategoryRow, GoodsRow, SpecificationRow } from '../commerce/catalogue'
import { sampleCategories, sampleGoods, sampleSpecifications, type FilledShop } from '../commerce/sampleShelves'
import { table, type Seed } from '../core'
import { findStore, hasRight } from './staff'
import { openOrdersOf, settleStoreOrders } from './orders'
import { soldInTown } from './sampleOrders'
import { shelvesOf } from './shelves'
import { stores } from './stores'

/** The ids of shops that were opened since are later moments; they bring their own goods. */
const filled = ({ db, now }: Seed): FilledShop[] =>
  db(stores)
    .filter(({ id }) => id <= now)
    .map(({ id: shopId, name }) => ({ shopId, shelves: shelvesOf(name) }))

export const storeCategories = table<CategoryRow>('storeCategories', (seed) => sampleCategories(filled(seed)))
export const storeGoods = table<GoodsRow>('storeGoods', (seed) =>
  sampleGoods(filled(seed), seed.db(storeCategories).all()).map((row) => ({
    ...row,
    sold: soldInTown(findStore(seed.db, row.shopId).name, row.name),
  })),
)
export const storeSpecifications = table<SpecificationRow>('storeSpecifications', (seed) =>
  sampleSpecifications(filled(seed), seed.db(storeGoods).all()),
)

export const storeCatalogue = {
  shopField: 'storeId',
  categories: storeCategories,
  goods: storeGoods,
  specifications: storeSpecifications,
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
