import type { CategoryRow, GoodsRow, SpecificationRow } from '../commerce/catalogue'
import { sampleCategories, sampleGoods, sampleSpecifications, type FilledShop } from '../commerce/sampleShelves'
import { table, type Seed } from '../core'
import { shelvesOf } from './sampleShelves'
import { stores } from './stores'

/** The ids of shops that were opened since are later moments; they bring their own goods. */
const filled = ({ db, now }: Seed): FilledShop[] =>
  db(stores)
    .filter(({ id }) => id <= now)
    .map(({ id: shopId, name }) => ({ shopId, shelves: shelvesOf(name) }))

export const storeCategories = table<CategoryRow>('storeCategories', (seed) => sampleCategories(filled(seed)))
export const storeGoods = table<GoodsRow>('storeGoods', (seed) =>
  sampleGoods(filled(seed), seed.db(storeCategories).all()),
)
export const storeSpecifications = table<SpecificationRow>('storeSpecifications', (seed) =>
  sampleSpecifications(filled(seed), seed.db(storeGoods).all()),
)
export const storeShelves = { categories: storeCategories, goods: storeGoods, specifications: storeSpecifications }
