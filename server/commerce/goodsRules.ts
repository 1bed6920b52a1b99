import { shelf } from '../../src/utils/codes'
import { figure, orNone, ownFile, Refusal, text, whole, type Db, type Readers, type Town } from '../core'
import { cartLines, type Shop } from './cart'
import {
  boundTo,
  categoriesOf,
  goodsOf,
  lastPlace,
  specificationsOf,
  type Catalogue,
  type GoodsRow,
  type SpecificationRow,
} from './catalogue'
import { isSoldOut } from './figures'
import { giftsOf } from './gifts'

export const mostGrams = 999.9
/** A whole set out of a box; pages that sell smaller things keep to less. */
export const heaviestGoods = 99999.9

const quantity = (name: string, most: number) => orNone((value) => whole(value, { name, least: 1, most }))
const flag = (name: string) => (value: unknown) => whole(Number(value), { name, most: 1 })

/** What goods and specifications have in common. */
export const piecesReaders = ({ longestName, mostYuan, mostPieces }: Catalogue) =>
  ({
    name: (value) => text(value, { name: '商品名称', least: 0, most: longestName }),
    filePath: (value) => ownFile(value, { name: '商品图片', least: 0 }),
    price: orNone((value) => figure(value, { name: '价格', decimals: 2, most: mostYuan })),
    residue: (value) => whole(value === '' || value === null ? 0 : value, { name: '库存', most: mostPieces }),
    weight: orNone((value) => figure(value, { name: '克重', decimals: 1, most: heaviestGoods })),
    freeze: flag('冻结'),
  }) satisfies Readers<GoodsRow & SpecificationRow>

/** What an editor may change of a goods: its place on the shelf, a block and what was sold are none of it. */
export const goodsReaders = (catalogue: Catalogue): Readers<GoodsRow> => ({
  ...piecesReaders(catalogue),
  initialQuantity: quantity('起购数量', catalogue.mostPieces),
  limitQuantity: quantity('限购数量', catalogue.mostPieces),
  goodsStatus: (value) => whole(Number(value), { name: '到货状态', most: 3 }),
  required: flag('必选商品'),
  freeShip: flag('单品包邮'),
  ...(catalogue.hasGiftFlag && { gift: flag('赠品') }),
})

/** Nobody can order less than five and at most three. */
export function checkLimits({ initialQuantity, limitQuantity }: Pick<GoodsRow, 'initialQuantity' | 'limitQuantity'>) {
  if (initialQuantity && limitQuantity && initialQuantity > limitQuantity) {
    throw new Refusal('起购数量不能大于限购数量')
  }
}

const blank = {
  name: '',
  filePath: '',
  residue: 0,
  sold: 0,
  status: shelf.waiting,
  goodsStatus: 0,
  freeze: 0,
  required: 0,
  freeShip: 0,
  gift: 0,
  systemDisable: 0,
}

/** A new row as its seller first sees it, at the end of its category. */
export const newGoods = (rows: GoodsRow[], row: Partial<GoodsRow> & Pick<GoodsRow, 'shopId' | 'categoryId'>) => ({
  ...blank,
  place: lastPlace(rows),
  ...row,
})

/** The goods lies at the end of its new category, and so does everything bound to it. */
export function moveToCategory(db: Db, catalogue: Catalogue, goods: GoodsRow, categoryId: unknown) {
  const category = categoriesOf(db, catalogue, goods.shopId).find(({ id }) => id === Number(categoryId))
  if (!category) throw new Refusal('分类不存在')
  if (category.id === goods.categoryId) return
  for (const row of [goods, ...boundTo(db, catalogue, goods.id)]) {
    row.categoryId = category.id
    row.place = lastPlace(goodsOf(db, catalogue, goods.shopId))
  }
}

/** The goods among which one is moved up and down: those that its page lists together. */
export const neighboursOf = (db: Db, catalogue: Catalogue, goods: GoodsRow) =>
  goodsOf(db, catalogue, goods.shopId).filter(
    (row) => row.categoryId === goods.categoryId && row.status === goods.status && row.boundTo === undefined,
  )

/** A bundle goes on sale and off sale as one, whichever of its goods was tapped. */
export function bundleOf(db: Db, catalogue: Catalogue, goods: GoodsRow) {
  const main = goods.boundTo === undefined ? goods : (db(catalogue.goods).find(goods.boundTo) ?? goods)
  return [main, ...boundTo(db, catalogue, main.id)]
}

export function putOnSale(db: Db, catalogue: Catalogue, goods: GoodsRow) {
  const bundle = bundleOf(db, catalogue, goods)
  for (const row of bundle) {
    if (row.systemDisable) throw new Refusal('违规商品不能上架')
    if (!row.name) throw new Refusal('请输入商品名称')
    if (!row.filePath) throw new Refusal('请上传商品主图')
    if (!hasPrice(db, catalogue, row)) throw new Refusal('请填写价格')
  }
  for (const row of bundle) shelve(db, catalogue, row, shelf.onSale)
}

export const takeOffSale = (db: Db, catalogue: Catalogue, goods: GoodsRow) => {
  for (const row of bundleOf(db, catalogue, goods)) shelve(db, catalogue, row, shelf.waiting)
}

/** Its own or that of a specification, be it 0. What is given away needs none. */
const hasPrice = (db: Db, catalogue: Catalogue, { id, price, gift }: GoodsRow) =>
  gift || price !== undefined || specificationsOf(db, catalogue, id).some((one) => one.price !== undefined)

/** What has lost its last price can't be sold any more. */
export function endUnpriced(db: Db, catalogue: Catalogue, goods: GoodsRow) {
  if (!hasPrice(db, catalogue, goods)) takeOffSale(db, catalogue, goods)
}

function shelve(db: Db, catalogue: Catalogue, row: GoodsRow, status: number) {
  if (row.status === status) return
  row.status = status
  // It joins the list on the other side at its end, as the page shows it.
  row.place = lastPlace(goodsOf(db, catalogue, row.shopId))
}

/** A second goods with everything that the first has, but nothing sold. */
export function copyGoods(
  db: Db,
  catalogue: Catalogue,
  goods: GoodsRow,
  change: Partial<GoodsRow> = {},
  stockOf = ({ residue }: Pick<GoodsRow, 'residue' | 'sold'>) => residue,
) {
  const { id: _id, ...row } = goods
  const copy = db(catalogue.goods).add({
    ...row,
    boundTo: undefined,
    residue: stockOf(row),
    sold: 0,
    place: lastPlace(goodsOf(db, catalogue, change.shopId ?? row.shopId)),
    ...change,
  })
  for (const { id: _specification, ...one } of specificationsOf(db, catalogue, goods.id)) {
    db(catalogue.specifications).add({ ...one, goodsId: copy.id, residue: stockOf(one), sold: 0 })
  }
  return copy
}

export function removeGoods(db: Db, catalogue: Catalogue, goods: GoodsRow) {
  endGift(db, catalogue, goods)
  for (const row of boundTo(db, catalogue, goods.id)) row.boundTo = undefined
  for (const { id } of specificationsOf(db, catalogue, goods.id)) db(catalogue.specifications).remove(id)
  db(catalogue.goods).remove(goods.id)
}

/** Goods that are gone, or sold again, are nobody's present. */
export function endGift(db: Db, catalogue: Catalogue, { id, shopId }: GoodsRow) {
  for (const gift of giftsOf(db, catalogue, shopId)) if (gift.goodsId === id) db(catalogue.gifts!).remove(gift.id)
}

/** Everything that a shop sells and gives, for a second one. */
export function copyCatalogue(town: Town, catalogue: Catalogue, from: number, to: number) {
  const { db } = town
  catalogue.settle(town)
  const newIds = new Map<number, number>()
  for (const { id, ...category } of categoriesOf(db, catalogue, from)) {
    newIds.set(id, db(catalogue.categories).add({ ...category, shopId: to }).id)
  }
  const goods = goodsOf(db, catalogue, from)
  const { isOrderedAnew, mostPieces } = catalogue
  const everyPiece = ({ residue, sold }: Pick<GoodsRow, 'residue' | 'sold'>) => Math.min(residue + sold, mostPieces)
  const copies = new Map(
    goods.map((row) => {
      const change = { shopId: to, categoryId: newIds.get(row.categoryId)!, place: row.place }
      const copy = isOrderedAnew
        ? copyGoods(db, catalogue, row, { ...change, goodsStatus: 0 }, everyPiece)
        : copyGoods(db, catalogue, row, change)
      return [row.id, copy]
    }),
  )
  for (const main of goods) {
    for (const bound of boundTo(db, catalogue, main.id)) copies.get(bound.id)!.boundTo = copies.get(main.id)!.id
  }
  for (const { goodsId, giftCondition } of giftsOf(db, catalogue, from)) {
    db(catalogue.gifts!).add({ shopId: to, goodsId: copies.get(goodsId)!.id, giftCondition })
  }
  if (isOrderedAnew) return
  // On sale it would open sold out, without a word: among what waits it asks for a new stock.
  for (const copy of copies.values()) if (isSoldOut(db, catalogue, copy)) takeOffSale(db, catalogue, copy)
}

/** Everything that a shop sells and gives, also out of the carts: nobody could buy it there, nor know what it was. */
export function removeCatalogue(db: Db, { catalogue, originType }: Shop, shopId: number) {
  const inCarts = db(cartLines).filter((row) => row.originType === originType && row.shopId === shopId)
  for (const line of inCarts) db(cartLines).remove(line.id)
  for (const goods of goodsOf(db, catalogue, shopId)) removeGoods(db, catalogue, goods)
  for (const { id } of categoriesOf(db, catalogue, shopId)) db(catalogue.categories).remove(id)
}
