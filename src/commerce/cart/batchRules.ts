import type { Goods, GoodsOnSale, GoodsSpecification } from '@/api/goods'
import type { CartBatch, CartLine } from '@/api/shoppingCart'
import { hasSpecifications } from '@/commerce/goods/figures'
import { shelf } from '@/utils/codes'
import { sumOf, toFen } from '@/utils/money'
import { sameId } from '@/utils/sameId'

type Figure = number | string | null | undefined

/** Missing and 0 mean that there is no such bound. */
const known = (figures: Figure[]) => figures.map(Number).filter((figure) => figure > 0)

/** How many of a batch may be taken: its lines share one quantity, so each of them bounds it. */
const boundsOf = (lines: readonly Pick<CartLine, 'initialQuantity' | 'limitQuantity' | 'residue'>[]) => ({
  start: Math.max(1, ...known(lines.map((line) => line.initialQuantity))),
  limit: Math.min(10_000, ...known(lines.map((line) => line.limitQuantity))),
  stock: Math.min(999_999, ...known(lines.map((line) => line.residue))),
})

export interface FittedQuantity {
  /** 0: the batch goes. */
  quantity: number
  /** What had to be changed, in words. */
  says: string[]
}

/** Moves a quantity into the bounds of its batch. The start wins over a smaller stock: the seller refuses it then. */
export function fitQuantity(lines: readonly CartLine[], wanted: number): FittedQuantity {
  const { start, limit, stock } = boundsOf(lines)
  const says: string[] = []
  let quantity = wanted
  if (stock < quantity) {
    says.push('库存不足,已修改为最大库存数量')
    quantity = stock
  }
  if (quantity > limit) {
    says.push('存在购买限制,已修改为最大限购数量')
    quantity = limit
  }
  if (quantity < start) {
    says.push('起购数量不足,已修改为最低起购数量')
    quantity = start
  }
  return { quantity, says }
}

/** Some line has fewer pieces left than lie in the cart. What has sold out counts for nothing: the till names it. */
export const isOverStock = (lines: readonly CartLine[]) => lines.some((line) => line.quantity > boundsOf([line]).stock)

/** For a batch whose stock has dropped below what was chosen: as many as wanted and left, or none. */
export function fitDroppedStock(lines: readonly CartLine[], wanted: number): FittedQuantity {
  const { start, stock } = boundsOf(lines)
  if (wanted <= 0) return { quantity: 0, says: [] }
  if (stock < start) return { quantity: 0, says: ['库存已低于起购数量已移除商品'] }
  if (wanted <= stock) return { quantity: Math.max(wanted, start), says: [] }
  return { quantity: stock, says: ['选购数量超出库存,已修改为最大可购买数量'] }
}

/** Why the shop itself bars a goods. */
export function barOf({ status, freeze }: CartLine) {
  if (status !== shelf.onSale) return '已下架'
  return freeze ? '已冻结' : ''
}

/** Why a goods stops the whole order; empty where it can be bought. */
export const hindranceOf = (line: CartLine) =>
  barOf(line) || (line.residue != null && Number(line.residue) <= 0 ? '已售罄' : '')

/** All that stops an order, in one sentence: the shop names one goods at a time. */
export function hindrancesIn(lines: readonly CartLine[]) {
  const found = lines.filter(hindranceOf).map((line) => `「${line.goodsName || '商品'}」${hindranceOf(line)}`)
  return [...new Set(found)].join('，')
}

export const linesIn = (batches: readonly CartBatch[]) => batches.flatMap((batch) => batch.shoppingCartDto)

type QuantityOf = (line: CartLine) => number

export const piecesIn = (batches: readonly CartBatch[], quantityOf: QuantityOf) =>
  linesIn(batches).reduce((sum, line) => sum + quantityOf(line), 0)

export const costOf = (batches: readonly CartBatch[], quantityOf: QuantityOf) =>
  sumOf(linesIn(batches), (line) => toFen(line.price) * quantityOf(line))

/** What differs between the kinds of shops where goods go into the cart. */
export interface AddingRules {
  /** Has a most that one buyer takes. */
  isLimited: (goods: Goods) => boolean
  /** Frozen specifications can't be chosen. Elsewhere the till refuses them. */
  barsFrozen?: boolean
  /** The till alone compares what lies in the cart with the stock. */
  ignoresCart?: boolean
  noQuantity: string
}

/** Sold only together with a goods, in the same quantity. */
export const boundTo = (goods: GoodsOnSale) => goods.bundlingGoods?.[0]

const mostPieces = 9999
const quantityIn = (lines: readonly CartLine[]) => lines.reduce((sum, line) => sum + Number(line.quantity), 0)

/** How many more of a goods may be added to the cart. */
export function boundsToAdd(goods: GoodsOnSale, inCart: readonly CartLine[], { isLimited }: AddingRules) {
  const bundle = [goods, boundTo(goods)].filter((one) => one !== undefined)
  const limited = bundle.filter(isLimited)
  const stock = hasSpecifications(goods) ? mostPieces : Math.min(...bundle.map(({ residue }) => Number(residue ?? 0)))
  if (!limited.length) return { min: 1, max: stock }
  const { start, limit } = boundsOf(limited)
  const before = quantityIn(inCart.filter((line) => sameId(line.goodsId, goods.id)))
  const left = Math.max(0, limit - before)
  return { min: Math.min(Math.max(1, start - before), left), max: bundle.length > 1 ? Math.min(left, stock) : left }
}

interface Addition {
  goods: GoodsOnSale
  chosen?: GoodsSpecification
  quantity: number
}

/** Why this can't be added; empty where it can. */
export function mistakeIn(
  { goods, chosen, quantity }: Addition,
  { min, max }: ReturnType<typeof boundsToAdd>,
  inCart: readonly CartLine[],
  { isLimited, ignoresCart, noQuantity }: AddingRules,
) {
  /** Why there are not enough pieces, together with those that lie in the cart already. */
  function shortage({ residue: left }: Pick<Goods, 'residue'>, isSame: (line: CartLine) => boolean) {
    if (Number(left ?? 0) < quantity) return '库存不足'
    const same = inCart.filter(isSame)
    const isOver = same.some(({ residue }) => Number(residue ?? 0) < quantityIn(same) + quantity)
    return !ignoresCart && isOver ? '购物车数量已超出库存' : ''
  }

  if (quantity <= 0) return noQuantity
  if (hasSpecifications(goods) && !chosen) return '请选择可购买的规格'
  const short = chosen
    ? shortage(chosen, (line) => sameId(line.specId, chosen.id))
    : shortage(goods, (line) => sameId(line.goodsId, goods.id))
  if (short) return short
  // Its quantity can't be changed any more once it shows.
  const bound = boundTo(goods)
  const boundShort = bound && !hasSpecifications(bound) && shortage(bound, (line) => sameId(line.goodsId, bound.id))
  if (boundShort) return `「${bound.name}」${boundShort}`
  return isLimited(goods) && (quantity < min || quantity > max) ? '购买数量不符合起购限购规则' : ''
}
