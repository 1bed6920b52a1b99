import { GroupAdminPermission } from '../../src/utils/codes'
import type { Catalogue, CategoryRow, GoodsRow, SpecificationRow } from '../commerce/catalogue'
import { sampleCategories, sampleGoods, sampleSpecifications, type FilledShop } from '../commerce/sampleShelves'
import { table, type Db } from '../core'
import { findStore, hasRight } from './helpers'
import { shelves } from './shelves'
import { storeNamed } from './stores'

const filled = (db: Db): FilledShop[] =>
  Object.entries(shelves).map(([name, own]) => ({ shopId: storeNamed(db, name).id, shelves: own }))

const storeCategories = table<CategoryRow>('storeCategories', ({ db }) => sampleCategories(filled(db)))
export const storeGoods = table<GoodsRow>('storeGoods', ({ db }) => sampleGoods(filled(db), db(storeCategories).all()))
const storeSpecifications = table<SpecificationRow>('storeSpecifications', ({ db }) =>
  sampleSpecifications(filled(db), db(storeGoods).all()),
)

export const storeCatalogue: Catalogue = {
  shopField: 'storeId',
  categories: storeCategories,
  goods: storeGoods,
  specifications: storeSpecifications,
  leastStock: 1,
  mostYuan: 99999.99,
  mostPieces: 99999,
  longestName: 100,
  manages: (db, id, user) => hasRight(db, findStore(db, id), user, GroupAdminPermission.goods),
}
