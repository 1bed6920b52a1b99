import { GroupAdminPermission } from '../../src/utils/codes'
import type { Catalogue, CategoryRow, GoodsRow, SpecificationRow } from '../commerce/catalogue'
import type { GiftRow } from '../commerce/gifts'
import { sampleCategories, sampleGoods, sampleSpecifications, type FilledShop } from '../commerce/sampleShelves'
import { table } from '../core'
import { openOrdersOf } from './orders'
import { settleStalls } from './queue'
import { soldInTown } from './sampleOrders'
import { sampleStalls } from './sampleStalls'
import { shelvesOf } from './shelves'
import { findStall, hasRight } from './staff'
import { stallNamed } from './stalls'

/** Only the town's first stalls: one that was set up before somebody asked for goods brings its own. */
const filled: FilledShop[] = sampleStalls.map(({ title }, index) => ({ shopId: index + 1, shelves: shelvesOf(title) }))

const stallCategories = table<CategoryRow>('stallCategories', () => sampleCategories(filled))
export const stallGoods = table<GoodsRow>('stallGoods', ({ db }) =>
  sampleGoods(filled, db(stallCategories).all()).map((row) => ({
    ...row,
    sold: soldInTown(sampleStalls[row.shopId - 1]!.title, row.name),
  })),
)
export const stallSpecifications = table<SpecificationRow>('stallSpecifications', ({ db }) =>
  sampleSpecifications(filled, db(stallGoods).all()).map((row) => {
    const { shopId, name } = db(stallGoods).find(row.goodsId)!
    return { ...row, sold: soldInTown(sampleStalls[shopId - 1]!.title, name, row.name) }
  }),
)
export const stallGifts = table<GiftRow>('stallGifts', ({ db }) => {
  const { id: shopId } = stallNamed(db, '林小满的抽屉')
  const { id: goodsId } = db(stallGoods).filter((row) => row.shopId === shopId && row.gift === 1)[0]!
  return [{ shopId, goodsId, giftCondition: 50 }]
})

export const stallCatalogue = {
  shopField: 'boothId',
  categories: stallCategories,
  goods: stallGoods,
  specifications: stallSpecifications,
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
