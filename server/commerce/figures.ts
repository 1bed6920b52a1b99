import type { GoodsFigures } from '../../src/api/goods'
import { shelf } from '../../src/utils/codes'
import type { Town } from '../core'
import { goodsOf, specificationsOf, type Catalogue, type GoodsRow } from './catalogue'

type Stocked = Pick<GoodsRow, 'residue' | 'sold'>

const sum = (rows: Stocked[], field: keyof Stocked) => rows.reduce((total, row) => total + row[field], 0)

/** What a shop has on its shelves. Gifts, and goods that wait to go on sale, are no stock. */
export function goodsFigures(town: Town, catalogue: Catalogue, shopId: number): GoodsFigures {
  const { db } = town
  catalogue.settle(town)
  const goods = goodsOf(db, catalogue, shopId)
  const onSale = goods.filter(({ status }) => status === shelf.onSale)
  /** Of a goods with specifications they are what is sold. */
  const stockOf = (row: GoodsRow): Stocked[] => {
    const choices = specificationsOf(db, catalogue, row.id)
    return choices.length ? choices : [row]
  }
  const stock = onSale.filter(({ gift }) => !gift).flatMap(stockOf)
  return {
    soldOutNum: onSale.filter((row) => !sum(stockOf(row), 'residue')).length,
    upNum: onSale.length,
    waitUpNum: goods.length - onSale.length,
    total: sum(stock, 'residue') + sum(stock, 'sold'),
    soldNum: sum(stock, 'sold'),
    remainNum: sum(stock, 'residue'),
  }
}
