import type { ShopKind } from '../../src/api/shoppingCart'
import type { Fen } from '../../src/utils/money'
import { Refusal, table, type Db } from '../core'
import type { Person } from '../world/people'
import { cartLines, cartOf, soldFrom, type CartRow, type Shop } from './cart'

/** A goods as it was proposed to its buyer: price and name stay what they were then. */
export interface ProposedLine {
  /** The line of the cart that it came from. */
  cartId: number
  goodsId: number
  specId?: number
  name: string
  specName: string
  filePath: string
  price: Fen
  quantity: number
}

/** What the server offers for a part of somebody's cart. Once it is an order, asking again answers that one. */
export interface Proposal {
  id: number
  userId: number
  originType: ShopKind
  shopId: number
  lines: ProposedLine[]
  /** The goods that it says come along for nothing. */
  giftId?: number
  /** Through whose sharing the buyer came. */
  shareId?: number
  orderId?: number
  /** Where the page carries the order's number from the start. */
  orderNo?: string
  /** Where freight is paid with the order: what was said for an address, by its id. */
  freights?: Record<string, Fen>
}

export const proposals = table<Proposal>('proposals')

const proposedLine = (db: Db, { catalogue }: Shop, row: CartRow): ProposedLine => {
  const sold = soldFrom(db, catalogue, row)
  if (!sold) throw new Refusal('部分商品已失效，请先删除')
  const { goods, chosen, stocked } = sold
  return {
    cartId: row.id,
    goodsId: row.goodsId,
    specId: row.specId,
    quantity: row.quantity,
    name: goods.name,
    specName: chosen?.name ?? '',
    filePath: chosen?.filePath || goods.filePath,
    price: stocked.price ?? 0,
  }
}

/** The lines of the cart that were named, by shop; what is sold together comes along. */
export function chosenLines(db: Db, user: Person, kind: Shop, ids: unknown) {
  const wanted = Array.isArray(ids) ? ids.map(Number) : []
  const cart = cartOf(db, user, kind)
  const batches = new Set(cart.filter(({ id }) => wanted.includes(id)).map(({ batchId }) => batchId))
  const rows = cart.filter(({ batchId }) => batches.has(batchId))
  if (!rows.length) throw new Refusal(wanted.length ? '商品已不在购物车，请重新选择' : '请选择商品')
  return [...new Set(rows.map(({ shopId }) => shopId))].map((shopId) => ({
    shopId,
    lines: rows.filter((row) => row.shopId === shopId).map((row) => proposedLine(db, kind, row)),
  }))
}

/** Whoever has ordered them on another phone meanwhile, or taken them out, orders nothing from here. */
export function checkInCart(db: Db, { lines }: Proposal) {
  const isThere = lines.every(({ cartId }) => db(cartLines).find(cartId))
  if (!isThere) throw new Refusal('商品已不在购物车，请重新选择')
}

export const costOf = (lines: readonly Pick<ProposedLine, 'price' | 'quantity'>[]): Fen =>
  lines.reduce((sum, { price, quantity }) => sum + price * quantity, 0)
