import { batchOperator } from '../../src/utils/codes'
import { figure, orNone, Refusal, text, whole, type Db } from '../core'
import { specificationsOf, boundTo, type Catalogue, type GoodsRow, type SpecificationRow } from './catalogue'
import { checkLimits, goodsReaders, heaviestGoods, mostGrams } from './goodsRules'

type Body = Record<string, unknown>
type Pieces = Pick<GoodsRow | SpecificationRow, 'name' | 'price' | 'residue' | 'weight'>

/** What a batch may count with: the field it names its operator by, and where the result must stay. */
const figuresOf = ({ mostYuan, mostPieces }: Catalogue, heaviest: number) =>
  [
    { field: 'price', operator: 'priceOperator', name: '价格', decimals: 2, most: mostYuan },
    { field: 'residue', operator: 'totalOperator', name: '库存', decimals: 0, most: mostPieces },
    { field: 'weight', operator: 'weightOperator', name: '克重', decimals: 1, most: heaviest },
  ] as const

/** New figures of a row. The sentence of a refusal names the goods: nobody looks through forty for the cheapest one. */
function countedFigures(catalogue: Catalogue, row: Pieces, body: Body, heaviest = mostGrams): Partial<Pieces> {
  const changes: Partial<Pieces> = {}
  for (const { field, operator, name, decimals, most } of figuresOf(catalogue, heaviest)) {
    if (body[operator] === undefined || body[operator] === null) continue
    const how = whole(Number(body[operator]), { name: '修改方式', most: 2 })
    const value = figure(body[field], { name, decimals, most })
    const before = row[field] ?? 0
    const after = how === batchOperator.set ? value : how === batchOperator.add ? before + value : before - value
    if (after < 0) throw new Refusal(`「${row.name}」的${name}不能低于0`)
    if (after > most * 10 ** decimals) throw new Refusal(`「${row.name}」的${name}不能超过${most}`)
    changes[field] = after
  }
  return changes
}

const ownToSpecifications = ['priceOperator', 'totalOperator', 'weightOperator', 'initialQuantity', 'limitQuantity']
const allChanges = ['name', ...ownToSpecifications, 'goodsStatus', 'freeze']

/** The changes that pass a goods by. What a gift is worth is changed only among gifts. */
function keptBy(db: Db, catalogue: Catalogue, row: GoodsRow, isAmongGifts: boolean) {
  if (row.boundTo !== undefined || boundTo(db, catalogue, row.id).length) return allChanges
  if (specificationsOf(db, catalogue, row.id).length)
    return catalogue.batchesSpecified ? ownToSpecifications : allChanges
  return row.gift && (row.price === undefined || !isAmongGifts) ? ['priceOperator'] : []
}

/** What a batch makes of each goods. All of it is known before anything changes: one that fails keeps the others. */
export function batchChanges(db: Db, catalogue: Catalogue, goods: GoodsRow[], sent: Body) {
  const areGifts = goods.every(({ gift }) => gift)
  const taken = goods.flatMap((row): [GoodsRow, Body][] => {
    const kept = keptBy(db, catalogue, row, areGifts)
    const body = Object.fromEntries(Object.entries(sent).filter(([field]) => !kept.includes(field)))
    return allChanges.some((field) => field in body) ? [[row, body]] : []
  })
  if (!taken.length) {
    if (areGifts) throw new Refusal('赠品没有价格')
    throw new Refusal(`${catalogue.hasBundles ? '多规格、捆物等' : '多规格'}不支持批量设置`)
  }

  const { goodsStatus, freeze, initialQuantity, limitQuantity } = goodsReaders(catalogue)
  const prefix = text(sent.name, { name: '商品名称', least: 0, most: catalogue.longestName, asTyped: true })
  return taken.map(([row, body]): [GoodsRow, Partial<GoodsRow>] => {
    const isBoxed = db(catalogue.categories).find(row.categoryId)?.averagePrice !== undefined
    const changes: Partial<GoodsRow> = countedFigures(catalogue, row, body, isBoxed ? heaviestGoods : mostGrams)
    if (prefix) {
      changes.name = prefix + row.name
      if (changes.name.length > catalogue.longestName) {
        throw new Refusal(`「${row.name}」的名称不能超过${catalogue.longestName}个字`)
      }
    }
    if (body.initialQuantity !== undefined) changes.initialQuantity = orNone(initialQuantity!)(body.initialQuantity)
    if (body.limitQuantity !== undefined) changes.limitQuantity = orNone(limitQuantity!)(body.limitQuantity)
    if (body.goodsStatus !== undefined) changes.goodsStatus = goodsStatus!(body.goodsStatus)
    if (body.freeze !== undefined) changes.freeze = freeze!(body.freeze)
    checkLimits({ ...row, ...changes })
    return [row, changes]
  })
}

export const specificationChanges = (catalogue: Catalogue, rows: SpecificationRow[], body: Body) =>
  rows.map((row) => [row, countedFigures(catalogue, row, body)] as const)
