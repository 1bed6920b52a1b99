import type { CodeOf, shopKind } from '@/utils/codes'
import type { Id } from '@/utils/sameId'
import { post } from './client'

export type ShopKind = CodeOf<typeof shopKind>

/** One goods, or one specification of it, in the cart. Figures come as numbers or texts. */
export interface CartLine {
  id: Id
  batchId: Id
  originId: Id
  originType: ShopKind
  goodsId: Id
  specId?: Id | null
  /** Empty when the goods exists no more. */
  goodsName?: string | null
  specName?: string | null
  filePath?: string | null
  goodsPic?: string | null
  /** Yuan. */
  price?: number | string | null
  quantity: number
  /** Pieces left. */
  residue?: number | string | null
  initialQuantity?: number | string | null
  limitQuantity?: number | string | null
  isSpec?: boolean | number | string
  isBundlingMaster?: boolean
  isBundlingBundling?: boolean
  freeze?: number
  required?: number
  /** A value of `shelf`. */
  status?: number
}

/** One goods, or a main goods with those bound to it: all in the same quantity. */
export interface CartBatch {
  batchId: Id
  shoppingCartDto: CartLine[]
}

/** What lies in the cart from one shop. */
export interface CartCard {
  originId: Id
  originName: string
  /** In the table of its kind of shop. */
  originStatus: number
  groupListDto: CartBatch[]
}

export type NewCartLine = Pick<CartLine, 'originType' | 'originId' | 'goodsId' | 'specId' | 'quantity'>

type CartQuery =
  | { originType: ShopKind; originId: Id }
  /** Of group-buys, 1 asks for those about to succeed, 2 for those about to close. */
  | { originType: ShopKind; page: number; size: number; orderType?: 1 | 2 }

export const selectShoppingCart = (query: CartQuery) => post<CartCard[]>('shoppingCart/select', query)
export const addShoppingCart = (lines: NewCartLine[], originId: Id, originType: ShopKind) =>
  post('shoppingCart/add', lines, [originId, originType])
/** Takes the lines of one batch with their new quantity. */
export const updateShoppingCart = (lines: CartLine[], originId: Id, originType: ShopKind) =>
  post('shoppingCart/update', lines, [originId, originType])
/** Empties the cart of one shop, or takes batches out. */
export const deleteShoppingCart = (what: { originType: ShopKind } & ({ originId: Id } | { batchIds: Id[] })) =>
  post('shoppingCart/delete', what)
/** Moves a line to another specification. */
export const updateSpecShoppingCart = (
  line: Pick<CartLine, 'originType' | 'originId' | 'goodsId' | 'specId' | 'quantity' | 'id' | 'batchId'>,
  originId: Id,
  originType: ShopKind,
) => post('shoppingCart/updateSpec', line, [originId, originType])
