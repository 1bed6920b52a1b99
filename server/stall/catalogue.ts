import { GroupAdminPermission } from '../../src/utils/codes'
import type { Catalogue, CategoryRow, GoodsRow, SpecificationRow } from '../commerce/catalogue'
import type { GiftRow } from '../commerce/gifts'
import { sampleCategories, sampleGoods, sampleSpecifications, type FilledShop } from '../commerce/sampleShelves'
import { table, type Db } from '../core'
import { shelvesOf } from './shelves'
import { findStall, hasRight } from './staff'
import { stallNamed, stalls } from './stalls'

const filled = (db: Db): FilledShop[] =>
  db(stalls)
    .all()
    .map(({ id: shopId, title }) => ({ shopId, shelves: shelvesOf(title) }))

const stallCategories = table<CategoryRow>('stallCategories', ({ db }) => sampleCategories(filled(db)))
export const stallGoods = table<GoodsRow>('stallGoods', ({ db }) => sampleGoods(filled(db), db(stallCategories).all()))
export const stallSpecifications = table<SpecificationRow>('stallSpecifications', ({ db }) =>
  sampleSpecifications(filled(db), db(stallGoods).all()),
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
