/*
 * Turns the written shelves of the sample group-buys into category, goods and specification rows.
 * `filled` pairs each group-buy with its shelves and is read by all three exports, so shop ids,
 * category names and goods names agree between them. Categories have to be stored before
 * `sampleGoods` can look up their ids, and goods before `sampleSpecifications` can.
 */
import { shelf } from '../../src/utils/codes'
import { toFen } from '../../src/utils/money'
import type { CategoryRow, GoodsRow, SpecificationRow } from '../commerce/catalogue'
import { defaultCategory } from '../commerce/categories'
import { newGoods } from '../commerce/goodsRules'
import { pictureAddress } from '../world/pictures'
import { sampleGroupBuys } from './groupBuys'
import { shelves, type SampleGoods } from './shelves'

type New<Row> = Omit<Row, 'id'>

/** Whatever has become of them since, the town's first group-buys sell what their titles promised. */
const filled = sampleGroupBuys.map(({ title, type }, index) => ({
  shopId: index + 1,
  shelves: (shelves[title] ?? (type ? [] : [{ goods: [] }])).map((one) => ({ category: defaultCategory.name, ...one })),
}))

export const sampleCategories = (): New<CategoryRow>[] =>
  filled.flatMap((shop) =>
    shop.shelves.map(({ category, average }, place) => ({
      shopId: shop.shopId,
      place,
      name: category,
      isDefault: place ? 0 : 1,
      averagePrice: average && toFen(average),
    })),
  )

/**
 * Fields are split at single blanks, so a name can't contain one. "徽章 88.00 5 33" gives the name,
 * 8800 fen, 5 in stock and picture "33".
 */
const readLine = (line: string) => {
  const [name = '', price, stock, picture] = line.split(' ')
  return { name, price: toFen(price), residue: Number(stock), picture }
}

/**
 * `rest` is spread last, so a field given in the sample, such as `status`, wins over the default.
 */
function rowOf(sample: SampleGoods, shopId: number, categoryId: number, place: number): New<GoodsRow> {
  const { line, with: _bound, kinds: _kinds, ...rest } = sample
  const { name, price, residue, picture } = readLine(line)
  const filePath = picture ? pictureAddress(`goods-${picture}.webp`) : ''
  const row = newGoods([], { shopId, categoryId, place, name, residue, filePath, status: shelf.onSale, ...rest })
  // A price of 0 is stored as no price.
  return { ...row, price: price || undefined }
}

/** Rows in the order of the shelves, each bound goods right behind its main one. Ids count from 1. */
export function sampleGoods(categories: CategoryRow[]): New<GoodsRow>[] {
  const rows: New<GoodsRow>[] = []
  for (const { shopId, shelves: own } of filled) {
    for (const { category, goods } of own) {
      const { id } = categories.find((row) => row.shopId === shopId && row.name === category)!
      for (const one of goods) {
        const sample = typeof one === 'string' ? { line: one } : one
        rows.push(rowOf(sample, shopId, id, rows.length))
        // Both uses of `rows.length` are read before this push, when the main goods is the last
        // row. With four rows before it, the main one has id 5, so `boundTo` is 5.
        if (sample.with) rows.push({ ...rowOf(sample.with, shopId, id, rows.length), boundTo: rows.length })
      }
    }
  }
  return rows
}

/**
 * Goods are found again by shop and name, so two main goods of one shop with kinds need different
 * names.
 */
export const sampleSpecifications = (goods: GoodsRow[]): New<SpecificationRow>[] =>
  filled.flatMap(({ shopId, shelves: own }) =>
    own
      .flatMap((one) => one.goods)
      .flatMap((sample) => {
        if (typeof sample === 'string' || !sample.kinds) return []
        const { name: mainName } = readLine(sample.line)
        const goodsId = goods.find((row) => row.shopId === shopId && row.name === mainName)!.id
        return sample.kinds.map((line, place) => {
          const { name, price, residue } = readLine(line)
          return { goodsId, place, name, price, residue, sold: 0, filePath: '', freeze: 0 }
        })
      }),
  )
