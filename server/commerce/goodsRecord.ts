import type { GrouponGoods } from '../../src/api/grouponGoodsMaster'
import { yuanText } from '../../src/utils/money'
import type { Db } from '../core'
import { boundTo, shopIdIn, specificationsOf, type Catalogue, type GoodsRow } from './catalogue'
import { grams } from './weight'

const yuan = (fen: number | undefined) => (fen === undefined ? undefined : fen / 100)

/** Least and most; nothing where no row has the figure. */
function rangeOf(figures: (number | undefined)[]) {
  const known = figures.filter((figure) => figure !== undefined)
  return known.length ? ([Math.min(...known), Math.max(...known)] as const) : ([] as const)
}

/**
 * A goods as the app gets it, with the goods that are bound to it. The group-buy's record knows every field that the
 * others have. Buyers hear nothing of specifications that have no price yet.
 */
export function goodsRecord(db: Db, catalogue: Catalogue, row: GoodsRow, forBuyers = false): GrouponGoods {
  const specifications = specificationsOf(db, catalogue, row.id).filter(
    ({ price }) => !forBuyers || price !== undefined,
  )
  const [minPrice, maxPrice] = rangeOf(specifications.map(({ price }) => yuan(price)))
  const [minTotal, maxTotal] = rangeOf(specifications.map(({ residue }) => residue))
  const [minWeight, maxWeight] = rangeOf(specifications.map(({ weight }) => grams(weight)))
  const bundle = boundTo(db, catalogue, row.id)
  return {
    id: row.id,
    ...shopIdIn(catalogue, row.shopId),
    typeId: row.categoryId,
    name: row.name,
    filePath: row.filePath,
    price: row.price !== undefined && row.isTextPrice ? yuanText(row.price) : (yuan(row.price) ?? null),
    residue: row.residue,
    stockAsRead: row.residue,
    total: row.residue + row.sold,
    weight: catalogue.isWeighed ? (grams(row.weight) ?? null) : undefined,
    isSpec: specifications.length > 0,
    minPrice,
    maxPrice,
    minTotal,
    maxTotal,
    minWeight,
    maxWeight,
    status: row.status,
    goodsStatus: row.goodsStatus,
    freeze: row.freeze,
    required: row.required,
    freeShip: row.freeShip,
    gift: row.gift,
    initialQuantity: row.initialQuantity ?? null,
    limitQuantity: row.limitQuantity ?? null,
    systemDisable: row.systemDisable,
    systemRemark: row.systemRemark,
    bundlingGoods: bundle.map((bound) => goodsRecord(db, catalogue, bound, forBuyers)),
    isBundlingMaster: bundle.length > 0,
    isBundlingBundling: row.boundTo !== undefined,
  }
}
