import type { CategoryRow, GoodsRow, SpecificationRow } from '../commerce/catalogue'
import type { GiftRow } from '../commerce/gifts'
import { sampleCategories, sampleGoods, sampleSpecifications, type FilledShop } from '../commerce/sampleShelves'
import { table } from '../core'
import { sampleStalls } from './sampleStalls'
import { shelvesOf } from './sampleShelves'
import { stallNamed } from './stalls'

/** Only the town's first stalls: one that was set up before somebody asked for goods brings its own. */
const filled: FilledShop[] = sampleStalls.map(({ title }, index) => ({ shopId: index + 1, shelves: shelvesOf(title) }))

const stallCategories = table<CategoryRow>('stallCategories', () => sampleCategories(filled))
export const stallGoods = table<GoodsRow>('stallGoods', ({ db }) => sampleGoods(filled, db(stallCategories).all()))
export const stallSpecifications = table<SpecificationRow>('stallSpecifications', ({ db }) =>
  sampleSpecifications(filled, db(stallGoods).all()),
)
export const stallShelves = { categories: stallCategories, goods: stallGoods, specifications: stallSpecifications }

export const stallGifts = table<GiftRow>('stallGifts', ({ db }) => {
  const { id: shopId } = stallNamed(db, '林小满的抽屉')
  const { id: goodsId } = db(stallGoods).filter((row) => row.shopId === shopId && row.gift === 1)[0]!
  return [{ shopId, goodsId, giftCondition: 50 }]
})
