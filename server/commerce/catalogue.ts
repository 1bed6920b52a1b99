import { shelf } from '../../src/utils/codes'
import type { Fen } from '../../src/utils/money'
import { Refusal, sameId, type Call, type Db, type Id, type signedIn, type Town } from '../core'
import type { Table } from '../core/table'
import type { Person } from '../world/people'
import type { GiftRow } from './gifts'
import type { Decigrams } from './weight'

/** Something on sale in a group-buy, a stall or a store: its shop. */
export interface GoodsRow {
  id: number
  shopId: number
  categoryId: number
  /** Orders the goods of a category; no two are alike, and there are gaps. */
  place: number
  name: string
  filePath: string
  /** Missing until its seller has named one. What is given away needs none. */
  price?: Fen
  /** Pieces left, and pieces sold: `takeStock` alone turns one into the other. */
  residue: number
  sold: number
  weight?: Decigrams
  initialQuantity?: number
  limitQuantity?: number
  /** A value of `shelf`. */
  status: number
  goodsStatus: number
  freeze: number
  required: number
  freeShip: number
  gift: number
  systemDisable: number
  systemRemark?: string
  /** The main goods with which it is sold. */
  boundTo?: number
  /** Real servers answer some amounts as texts; this one's are. */
  isTextPrice?: boolean
}

export interface SpecificationRow {
  id: number
  goodsId: number
  place: number
  name: string
  filePath: string
  price?: Fen
  residue: number
  sold: number
  weight?: Decigrams
  freeze: number
}

export interface CategoryRow {
  id: number
  shopId: number
  place: number
  name: string
  isDefault: number
  /** What a goods of a box costs on average. */
  averagePrice?: Fen
}

/** Where the goods of one kind of shop stand. */
export interface Shelves {
  categories: Table<CategoryRow>
  goods: Table<GoodsRow>
  specifications: Table<SpecificationRow>
}

/** One kind of shop: its shelves, and who may touch them. */
export interface Catalogue extends Shelves {
  /** How records name the shop they belong to: "grouponId". */
  shopField: string
  gifts?: Table<GiftRow>
  /** The stock that a specification or a goods must have at least. */
  leastStock: number
  /** The dearest price and the largest stock that sellers may type. */
  mostYuan: number
  mostPieces: number
  longestName: number
  /** What it sells is made or bought for its orders: a copy of the shop has every piece to sell, and none has come yet. */
  isOrderedAnew?: boolean
  /** Dispatches are weighed. */
  isWeighed?: boolean
  /** Goods may be sold together only. */
  hasBundles?: boolean
  /** A batch also names and freezes what is sold in specifications; elsewhere it leaves that alone. */
  batchesSpecified?: boolean
  /** Whether sellers themselves say what is given away only. */
  hasGiftFlag?: boolean
  /** Whether somebody may change the goods of a shop. Throws where there is no such shop. */
  manages: (db: Db, shopId: unknown, user: Person | undefined) => boolean
  /** Why nobody changes the goods of a shop any more, when that is so. */
  hasClosed?: (db: Db, shopId: unknown) => string | undefined
  /** Ends the orders that nobody has paid for in time: whoever wants to know of stock lets the clock do it first. */
  settle: (town: Town) => void
  /** Whether somebody still waits for a goods: its stock must find its way back. */
  isOrdered?: (db: Db, goodsId: number) => boolean
}

export type SignedInCall = Call<string, typeof signedIn>

export const noRight = '无操作权限'

type Caller = Pick<SignedInCall, 'db' | 'clock' | 'user'>

/** Refuses whoever may not change the goods of a shop. */
export function checkManager(
  { db, user }: Pick<Caller, 'db' | 'user'>,
  { manages, hasClosed }: Catalogue,
  shopId: unknown,
) {
  if (!manages(db, shopId, user)) throw new Refusal(noRight)
  const reason = hasClosed?.(db, shopId)
  if (reason) throw new Refusal(reason)
}

export function goodsFor(call: Caller, catalogue: Catalogue, id: unknown) {
  catalogue.settle(call)
  const goods = call.db(catalogue.goods).find(id)
  if (!goods) throw new Refusal('商品不存在')
  checkManager(call, catalogue, goods.shopId)
  return goods
}

export function shopFor(call: SignedInCall, catalogue: Catalogue) {
  const shopId = call.body[catalogue.shopField]
  checkManager(call, catalogue, shopId)
  return Number(shopId)
}

/** The shop under the name that the records of its kind give it. */
export const shopIdIn = ({ shopField }: Catalogue, shopId: unknown) =>
  ({ [shopField]: shopId }) as unknown as { grouponId: Id }

export const isOnSale = ({ status, systemDisable }: Pick<GoodsRow, 'status' | 'systemDisable'>) =>
  status === shelf.onSale && !systemDisable

const byPlace = (a: { place: number }, b: { place: number }) => a.place - b.place

export const categoriesOf = (db: Db, { categories }: Catalogue, shopId: unknown) =>
  db(categories)
    .filter((row) => sameId(row.shopId, shopId as Id))
    .sort(byPlace)

export const goodsOf = (db: Db, { goods }: Catalogue, shopId: unknown) =>
  db(goods)
    .filter((row) => sameId(row.shopId, shopId as Id))
    .sort(byPlace)

export const specificationsOf = (db: Db, { specifications }: Catalogue, goodsId: unknown) =>
  db(specifications)
    .filter((row) => sameId(row.goodsId, goodsId as Id))
    .sort(byPlace)

export const boundTo = (db: Db, { goods }: Catalogue, id: number) =>
  db(goods)
    .filter((row) => row.boundTo === id)
    .sort(byPlace)

/** The place behind all others. */
export const lastPlace = (rows: { place: number }[]) => Math.max(0, ...rows.map(({ place }) => place)) + 1

/** Moves a row within a list that stands in order; at an end it stays. */
export function movePlace(rows: { place: number }[], row: { place: number }, to: 'up' | 'top' | 'down' | 'bottom') {
  if (to === 'top') row.place = (rows[0]?.place ?? 0) - 1
  if (to === 'bottom') row.place = lastPlace(rows)
  if (to === 'top' || to === 'bottom') return
  const other = rows[rows.indexOf(row) + (to === 'up' ? -1 : 1)]
  if (other) [row.place, other.place] = [other.place, row.place]
}
