import type { GoodsFigures } from '../../src/api/goods'
import { shelf } from '../../src/utils/codes'
import type { Db, Town } from '../core'
import { goodsOf, specificationsOf, type Catalogue, type GoodsRow } from './catalogue'

type Stocked = Pick<GoodsRow, 'residue' | 'sold'>

const sum = (rows: Stocked[], field: keyof Stocked) => rows.reduce((total, row) => total + row[field], 0)

/** Of a goods with specifications they are what is sold. */
function stockOf(db: Db, catalogue: Catalogue, row: GoodsRow): Stocked[] {
  const choices = specificationsOf(db, catalogue, row.id)
  return choices.length ? choices : [row]
}

export const isSoldOut = (db: Db, catalogue: Catalogue, row: GoodsRow) => !sum(stockOf(db, catalogue, row), 'residue')

/** What a shop has on its shelves, and what it has sold. Gifts, and goods that wait to go on sale, are no stock. */
export function goodsFigures(town: Town, catalogue: Catalogue, shopId: number): GoodsFigures {
  const { db } = town
  catalogue.settle(town)
  const goods = goodsOf(db, catalogue, shopId)
  const onSale = goods.filter(({ status }) => status === shelf.onSale)
  const stock = onSale.filter(({ gift }) => !gift).flatMap((row) => stockOf(db, catalogue, row))
  // Also what is off the shelf by now, or was sold before it got specifications.
  const sold = goods.filter(({ gift }) => !gift).flatMap((row) => [row, ...specificationsOf(db, catalogue, row.id)])
  const [remainNum, soldNum] = [sum(stock, 'residue'), sum(sold, 'sold')]
  return {
    soldOutNum: onSale.filter((row) => isSoldOut(db, catalogue, row)).length,
    upNum: onSale.length,
    waitUpNum: goods.length - onSale.length,
    total: remainNum + soldNum,
    soldNum,
    remainNum,
  }
}
