import type { Catalogue, CategoryRow, GoodsRow, SpecificationRow } from '../commerce/catalogue'
import { sampleCategories, sampleGoods, sampleSpecifications, type FilledShop } from '../commerce/sampleShelves'
import { table, type Db } from '../core'
import { shelves } from './shelves'
import { stallNamed, stalls } from './stalls'

const filled = (db: Db): FilledShop[] =>
  Object.entries(shelves).map(([name, own]) => ({ shopId: stallNamed(db, name).id, shelves: own }))

const stallCategories = table<CategoryRow>('stallCategories', ({ db }) => sampleCategories(filled(db)))
export const stallGoods = table<GoodsRow>('stallGoods', ({ db }) => sampleGoods(filled(db), db(stallCategories).all()))
const stallSpecifications = table<SpecificationRow>('stallSpecifications', ({ db }) =>
  sampleSpecifications(filled(db), db(stallGoods).all()),
)

export const stallCatalogue: Catalogue = {
  shopField: 'boothId',
  categories: stallCategories,
  goods: stallGoods,
  specifications: stallSpecifications,
  leastStock: 1,
  longestName: 100,
  manages: (db, id, user) => db(stalls).find(id)?.ownerId === user?.id,
}
