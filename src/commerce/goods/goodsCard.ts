import type { Goods } from '@/api/goods'
import type { NumberRule } from '@/utils/numberRule'

/** What sellers may type for a goods, and how its ranges read when it is sold in specifications. */
export interface GoodsFigures {
  price: NumberRule
  stock: NumberRule
  priceRange: (goods: Goods) => string
  stockRange: (goods: Goods) => string
}

/** The words around a price and a stock. */
interface FigureWords {
  price: string
  sign?: string
  priceUnit?: string
  stock: string
  stockUnit?: string
  noStock: string
}

/** As group-buys and stalls have them. */
export const usualWords: FigureWords = { price: '价格:', sign: '¥', stock: '库存:', noStock: '输入库存数量' }

export type CardAction = '置顶' | '置底' | '上移' | '下移' | '复制' | '编辑' | '上架'

/** What differs between the cards of the kinds of shops. */
export interface GoodsCardSettings {
  /** Before the card's number. */
  title: string
  namePlaceholder: string
  longestName?: number
  /** Takes out of a typed name what can't stay, and may say so. */
  cleanName?: (typed: string) => string
  figures: GoodsFigures
  words: FigureWords
  /** What is said to who does this with a blocked goods; nothing where the tap does nothing. */
  refusal: (action: CardAction) => string
  /** What buyers see by now is changed only in the editor. */
  locksOnSale?: boolean
  /** What is given away may have a price all the same. */
  pricesGifts?: boolean
  /** The picture, which may be why it is blocked, can still be replaced. */
  keepsPictureOpen?: boolean
  /** A block keeps it from buyers, not from its seller. */
  staysOpen?: boolean
  /** Whether it may go although it is on sale is for the server to say. */
  removesOnSale?: boolean
}
