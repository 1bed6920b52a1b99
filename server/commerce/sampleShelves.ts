import { shelf } from '../../src/utils/codes'
import { toFen } from '../../src/utils/money'
import { pictureAddress } from '../world/pictures'
import type { CategoryRow, GoodsRow, SpecificationRow } from './catalogue'
import { defaultCategory } from './categories'
import { newGoods } from './goodsRules'

/** Goods as one line: "name price stock picture", the price in yuan and the picture by its number. */
type Line = string

export interface SampleGoods extends Partial<Omit<GoodsRow, 'id' | 'name' | 'price' | 'boundTo'>> {
  line: Line
  /** Sold only together with it. */
  with?: SampleGoods
  /** "name price stock" each; one that can't be bought for now ends with "frozen". */
  kinds?: Line[]
}

export interface Shelf {
  /** Most leaders leave it at the default one. */
  category?: string
  /** Yuan; price-adjusted group-buys fill boxes. */
  average?: number
  /** Where its shop names none, the first is. */
  isDefault?: true
  goods: (Line | SampleGoods)[]
}

type New<Row> = Omit<Row, 'id'>

/** A shop of the town, and what stands on its shelves. */
export interface FilledShop {
  shopId: number
  shelves: Shelf[]
}

const nameOf = ({ category = defaultCategory.name }: Shelf) => category

export const sampleCategories = (shops: readonly FilledShop[]): New<CategoryRow>[] =>
  shops.flatMap(({ shopId, shelves }) =>
    shelves.map((one, place) => ({
      shopId,
      place,
      name: nameOf(one),
      isDefault: one === (shelves.find(({ isDefault }) => isDefault) ?? shelves[0]) ? 1 : 0,
      averagePrice: one.average && toFen(one.average),
    })),
  )

const readLine = (line: string) => {
  const [name = '', price, stock, picture] = line.split(' ')
  return { name, price: toFen(price), residue: Number(stock), picture }
}

function rowOf(sample: SampleGoods, shopId: number, categoryId: number, place: number): New<GoodsRow> {
  const { line, with: _bound, kinds: _kinds, ...rest } = sample
  const { name, price, residue, picture } = readLine(line)
  const filePath = picture ? pictureAddress(`goods-${picture}.webp`) : ''
  const row = newGoods([], { shopId, categoryId, place, name, residue, filePath, status: shelf.onSale, ...rest })
  return { ...row, price: price || undefined }
}

/** Rows in the order of the shelves, each bound goods right behind its main one. Ids count from 1. */
export function sampleGoods(shops: readonly FilledShop[], categories: CategoryRow[]): New<GoodsRow>[] {
  const rows: New<GoodsRow>[] = []
  for (const { shopId, shelves } of shops) {
    for (const own of shelves) {
      const { id } = categories.find((row) => row.shopId === shopId && row.name === nameOf(own))!
      for (const one of own.goods) {
        const sample = typeof one === 'string' ? { line: one } : one
        rows.push(rowOf(sample, shopId, id, rows.length))
        if (sample.with) rows.push({ ...rowOf(sample.with, shopId, id, rows.length), boundTo: rows.length })
      }
    }
  }
  return rows
}

export const sampleSpecifications = (shops: readonly FilledShop[], goods: GoodsRow[]): New<SpecificationRow>[] =>
  shops.flatMap(({ shopId, shelves }) =>
    shelves
      .flatMap((one) => one.goods)
      .flatMap((sample) => {
        if (typeof sample === 'string' || !sample.kinds) return []
        const { name: mainName } = readLine(sample.line)
        const goodsId = goods.find((row) => row.shopId === shopId && row.name === mainName)!.id
        return sample.kinds.map((line, place) => {
          const { name, price, residue } = readLine(line)
          const freeze = line.endsWith(' frozen') ? 1 : 0
          return { goodsId, place, name, price, residue, sold: 0, filePath: '', freeze }
        })
      }),
  )
