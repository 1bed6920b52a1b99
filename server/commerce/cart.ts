import type { CartCard, CartLine, ShopKind } from '../../src/api/shoppingCart'
import { shelf } from '../../src/utils/codes'
import { yuanText } from '../../src/utils/money'
import { Refusal, table, whole, type Db, type Town } from '../core'
import type { Person } from '../world/people'
import { boundTo, isOnSale, specificationsOf, type Catalogue, type GoodsRow, type Shelves } from './catalogue'

/** A kind of shop as its customers see it. */
export interface Shop {
  originType: ShopKind
  catalogue: Catalogue
  /** Nothing when there is no such shop. */
  about: (town: Town, shopId: number) => ShopState | undefined
}

export interface ShopState {
  name: string
  status: number
  isOpen: boolean
  /** Percent. */
  progress?: number
  endTime?: number
}

export interface CartRow {
  id: number
  userId: number
  originType: ShopKind
  shopId: number
  /** The id of the batch's first line: what is bound to it shares its quantity. */
  batchId: number
  goodsId: number
  specId?: number
  quantity: number
}

export const cartLines = table<CartRow>('cartLines')

export const cartOf = (db: Db, { id }: Pick<Person, 'id'>, { originType }: Shop, shopId?: unknown) =>
  db(cartLines).filter(
    (row) =>
      row.userId === id && row.originType === originType && (shopId === undefined || row.shopId === Number(shopId)),
  )

/** What a row of a cart or an order is sold from: the goods, or the chosen specification of it. Missing: sold no more. */
export function soldFrom(db: Db, { goods, specifications }: Shelves, row: Pick<CartRow, 'goodsId' | 'specId'>) {
  const main = db(goods).find(row.goodsId)
  const chosen = row.specId === undefined ? undefined : db(specifications).find(row.specId)
  if (!main || (row.specId !== undefined && !chosen)) return undefined
  return { goods: main, chosen, stocked: chosen ?? main }
}

/** What a buyer chooses from; nobody is offered a specification that has no price yet. */
export const choicesOf = (db: Db, catalogue: Catalogue, goodsId: number) =>
  specificationsOf(db, catalogue, goodsId).filter(({ price }) => price !== undefined)

function lineRecord(db: Db, { catalogue }: Shop, row: CartRow): CartLine {
  const { id, batchId, originType, shopId: originId, goodsId, specId = null, quantity } = row
  const line = { id, batchId, originType, originId, goodsId, specId, quantity }
  const sold = soldFrom(db, catalogue, row)
  if (!sold) return { ...line, goodsName: '', price: 0, residue: 0, status: shelf.waiting }
  const { goods, chosen, stocked } = sold
  const { price } = stocked
  return {
    ...line,
    goodsName: goods.name,
    specName: chosen?.name ?? '',
    filePath: chosen?.filePath || goods.filePath,
    goodsPic: goods.filePath,
    price: price !== undefined && goods.isTextPrice ? yuanText(price) : (price ?? 0) / 100,
    residue: stocked.residue,
    initialQuantity: goods.initialQuantity ?? null,
    limitQuantity: goods.limitQuantity ?? null,
    isSpec: Boolean(chosen),
    isBundlingMaster: db(catalogue.goods).filter((other) => other.boundTo === goods.id).length > 0,
    isBundlingBundling: goods.boundTo !== undefined,
    freeze: goods.freeze || (chosen?.freeze ?? 0),
    required: goods.required,
    status: isOnSale(goods) ? shelf.onSale : shelf.waiting,
  }
}

/** The cart by shops, the one that was filled last on top. */
export function cartCards(town: Town, user: Person, kind: Shop, shopId?: unknown) {
  kind.catalogue.settle(town)
  const rows = cartOf(town.db, user, kind, shopId)
  const shopIds = [...new Set(rows.map((row) => row.shopId))].reverse()
  return shopIds.flatMap((originId) => {
    const shop = kind.about(town, originId)
    const own = rows.filter((row) => row.shopId === originId)
    const card: CartCard = {
      originId,
      originName: shop?.name ?? '',
      originStatus: shop?.status ?? 0,
      groupListDto: [...new Set(own.map(({ batchId }) => batchId))].map((batchId) => ({
        batchId,
        shoppingCartDto: own.filter((row) => row.batchId === batchId).map((row) => lineRecord(town.db, kind, row)),
      })),
    }
    return { card, shop }
  })
}

const mostPieces = 99999
const pieces = (value: unknown) => whole(value, { name: '购买数量', least: 1, most: mostPieces })

interface WantedLine {
  goods: GoodsRow
  specId?: number
  quantity: number
}

function readLine(db: Db, { catalogue }: Shop, shopId: number, sent: unknown): WantedLine {
  const { goodsId, specId, quantity } = (sent ?? {}) as Record<string, unknown>
  const goods = db(catalogue.goods).find(goodsId)
  if (goods?.shopId !== shopId || !isOnSale(goods) || goods.gift) throw new Refusal('商品已下架')
  const choices = choicesOf(db, catalogue, goods.id)
  const chosen = choices.find(({ id }) => id === Number(specId || NaN))
  if (specId && !chosen) throw new Refusal('所选规格已下架，请重新选择')
  if (choices.length && !chosen) throw new Refusal(`请选择「${goods.name}」的规格`)
  return { goods, specId: chosen?.id, quantity: pieces(quantity) }
}

/** All lines or none. What is bound joins the main goods before it; the same batch once more adds up. */
export function addToCart(db: Db, user: Person, kind: Shop, shopId: number, sent: unknown) {
  if (!Array.isArray(sent) || !sent.length) throw new Refusal('请选择商品')
  const batches: WantedLine[][] = []
  for (const line of sent.map((one) => readLine(db, kind, shopId, one))) {
    const open = batches[batches.length - 1]
    if (line.goods.boundTo !== undefined && open?.[0]!.goods.id === line.goods.boundTo) open.push(line)
    else if (line.goods.boundTo !== undefined) throw new Refusal(`「${line.goods.name}」不能单独购买`)
    else batches.push([line])
  }
  for (const [main, ...others] of batches) {
    const missing = boundTo(db, kind.catalogue, main!.goods.id).find(
      (row) => !others.some(({ goods }) => goods === row),
    )
    if (missing) throw new Refusal(`「${main!.goods.name}」须和「${missing.name}」一起购买`)
  }
  for (const lines of batches) {
    const { quantity } = lines[0]!
    const same = sameBatch(cartOf(db, user, kind, shopId), lines)
    if (same) for (const row of same) row.quantity = Math.min(row.quantity + quantity, mostPieces)
    else addBatch(db, { userId: user.id, originType: kind.originType, shopId, quantity }, lines)
  }
}

const contentOf = (rows: { goodsId: number; specId?: number }[]) =>
  rows.map(({ goodsId, specId = '' }) => `${goodsId}-${specId}`).join()

function sameBatch(cart: CartRow[], lines: WantedLine[]) {
  const wanted = contentOf(lines.map(({ goods, specId }) => ({ goodsId: goods.id, specId })))
  return cart
    .filter(({ id, batchId }) => id === batchId)
    .map(({ batchId }) => cart.filter((row) => row.batchId === batchId))
    .find((rows) => contentOf(rows) === wanted)
}

function addBatch(db: Db, common: Omit<CartRow, 'id' | 'batchId' | 'goodsId'>, lines: WantedLine[]) {
  let batchId = 0
  for (const { goods, specId } of lines) {
    const row = db(cartLines).add({ ...common, batchId, goodsId: goods.id, specId })
    row.batchId = batchId ||= row.id
  }
}

/** The whole batch takes a line's new quantity. */
export function changeQuantities(db: Db, user: Person, kind: Shop, shopId: unknown, sent: unknown) {
  const cart = cartOf(db, user, kind, shopId)
  const changes = (Array.isArray(sent) ? sent : []).map((line: { id?: unknown; quantity?: unknown }) => {
    const row = cart.find(({ id }) => id === Number(line?.id))
    if (!row) throw new Refusal('购物车里没有该商品')
    return { batchId: row.batchId, quantity: pieces(line.quantity) }
  })
  for (const { batchId, quantity } of changes) {
    for (const row of cart) if (row.batchId === batchId) row.quantity = quantity
  }
}

/** A specification that lies there already takes the pieces in. */
export function changeSpecification(db: Db, user: Person, kind: Shop, shopId: unknown, sent: Record<string, unknown>) {
  const cart = cartOf(db, user, kind, shopId)
  const row = cart.find(({ id }) => id === Number(sent.id))
  if (!row) throw new Refusal('购物车里没有该商品')
  const { specId, quantity } = readLine(db, kind, row.shopId, { ...sent, goodsId: row.goodsId })
  const other = cart.find((one) => one !== row && one.goodsId === row.goodsId && one.specId === specId)
  const isAlone = (batchId: number) => cart.filter((one) => one.batchId === batchId).length === 1
  if (other && isAlone(other.batchId) && isAlone(row.batchId)) {
    other.quantity = Math.min(other.quantity + quantity, mostPieces)
    db(cartLines).remove(row.id)
    return
  }
  row.specId = specId
  for (const one of cart) if (one.batchId === row.batchId) one.quantity = quantity
}

export function removeFromCart(db: Db, user: Person, kind: Shop, { originId, batchIds }: Record<string, unknown>) {
  const ids = Array.isArray(batchIds) ? batchIds.map(Number) : undefined
  const isMeant = ids ? ({ batchId }: CartRow) => ids.includes(batchId) : () => originId !== undefined
  for (const row of cartOf(db, user, kind, originId).filter(isMeant)) db(cartLines).remove(row.id)
}
