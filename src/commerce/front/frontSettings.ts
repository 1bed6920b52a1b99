import type { Goods, GoodsCategory, GoodsOnSale, GoodsSpecification } from '@/api/goods'
import type { ApiResponse } from '@/api/request'
import type { ShopKind } from '@/api/shoppingCart'
import type { AddingRules } from '@/commerce/cart/batchRules'
import type { PagePath } from '@/platform/page'
import type { Id } from '@/utils/sameId'
import type { OpenPopups } from './openPopups'

/** What every shop shows of itself, whatever its record calls it. */
export interface ShopFacts {
  ownerId: Id
  ownerName: string
  ownerPicture: string
  isFollowed: boolean
  isKept: boolean
  isOwn: boolean
  title: string
  pictures: readonly string[]
  tags: readonly { id: Id; name: string }[]
  /** Stands before the title, where the kind of shop has states that buyers know. */
  state?: string
  isOpen?: boolean
  /** Not now, but buyers may be waiting for it. */
  mayOpen: boolean
  /** Why nobody may look around. */
  closedWords?: string
}

interface Query {
  shopId: Id
  typeId: Id
  page: number
  size: number
}

/** How one kind of shop offers its goods. */
export interface FrontShelf {
  categories: (shopId: Id) => Promise<ApiResponse<GoodsCategory[]>>
  goods: (query: Query) => Promise<ApiResponse<GoodsOnSale[]>>
  specifications: (masterId: Id) => Promise<ApiResponse<GoodsSpecification[]>>
  /** What has to come along with whatever is bought. */
  required?: (shopId: Id) => Promise<ApiResponse<GoodsOnSale[]>>
  canAdd: (goods: Goods) => boolean
  rules: AddingRules
  /** Pulled down, it shows the first category again. */
  startsOver?: boolean
}

/** The page of one kind of shop, where its goods are looked at and bought. */
export interface FrontSettings<Shop> {
  originType: ShopKind
  load: (id: Id) => Promise<ApiResponse<Shop>>
  /** Said when the page was opened without a shop. */
  missing: string
  facts: (shop: Shop) => ShopFacts
  /** The flags of the record that the user's own taps turn. */
  followFlag: keyof Shop
  keepFlag: keyof Shop
  keepLabel: string
  keep: (id: Id) => Promise<ApiResponse>
  drop: (id: Id) => Promise<ApiResponse>
  /** The cards that lead here, into which the page closes. */
  cards: string
  /** Where back leads whoever came from outside. */
  tabBelow: PagePath
  shelf: FrontShelf
  popups: OpenPopups
  /** Nothing is taken out of its cart singly, and 0 becomes the start quantity. */
  keepsLines?: boolean
}
