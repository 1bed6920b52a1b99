import { GroupAdminPermission } from '../../src/utils/codes'
import type { Catalogue, CategoryRow, GoodsRow, SpecificationRow } from '../commerce/catalogue'
import type { GiftRow } from '../commerce/gifts'
import { sampleCategories, sampleGoods, sampleSpecifications, type FilledShop } from '../commerce/sampleShelves'
import { table, type Seed } from '../core'
import { shelvesOf } from './shelves'
import { findStall, hasRight } from './staff'
import { stallNamed, stalls } from './stalls'

/** The ids of shops that were opened since are later moments; they bring their own goods. */
const filled = ({ db, now }: Seed): FilledShop[] =>
  db(stalls)
    .filter(({ id }) => id <= now)
    .map(({ id: shopId, title }) => ({ shopId, shelves: shelvesOf(title) }))

const stallCategories = table<CategoryRow>('stallCategories', (seed) => sampleCategories(filled(seed)))
export const stallGoods = table<GoodsRow>('stallGoods', (seed) =>
  sampleGoods(filled(seed), seed.db(stallCategories).all()),
)
export const stallSpecifications = table<SpecificationRow>('stallSpecifications', (seed) =>
  sampleSpecifications(filled(seed), seed.db(stallGoods).all()),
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
  manages: (db, id, user) => hasRight(db, findStall(db, id), user, GroupAdminPermission.goods),
} satisfies Catalogue
