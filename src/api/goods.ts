import type { Id } from '@/utils/sameId'

/**
 * The records of a catalogue, alike in group-buys, stalls and stores. Figures come as numbers or texts; a field that is
 * missing in what is sent stays as it was.
 */
export interface Goods {
  id: Id
  typeId?: Id | null
  name: string
  filePath: string
  /** Yuan; empty for what is given away. */
  price?: number | string | null
  /** Pieces left, which sellers call the stock. */
  residue?: number | string | null
  /** The stock with which this record was read. Sent back with the rest, it tells a typed stock from one long sold. */
  stockAsRead?: number
  /** Pieces in all, those sold included. */
  total?: number
  /** Sold in specifications, which have prices and stocks of their own; the ranges stand below. */
  isSpec?: boolean | number | string
  minPrice?: number | string
  maxPrice?: number | string
  minTotal?: number
  maxTotal?: number
  /** A value of `shelf`. */
  status: number
  /** 1 can't be bought for now. */
  freeze?: number
  /** 1 is given away only. */
  gift?: number
  /** The least and the most that a buyer takes; both or neither. */
  initialQuantity?: number | string | null
  limitQuantity?: number | string | null
  /** 1: taken down by the platform, and why. */
  systemDisable?: number
  systemRemark?: string
}

/** A goods as buyers see it. Not every kind of shop knows all of this. */
export interface GoodsOnSale extends Goods {
  /** Grams, and the range over its specifications. */
  weight?: number | string | null
  minWeight?: number | string
  maxWeight?: number | string
  /** How far it has come: a value of the code table `GroupCommodityGoodsStatus`. */
  goodsStatus?: number
  /** 1 must be bought along with whatever else is ordered. */
  required?: number
  /** Sold only together with this one. */
  bundlingGoods?: GoodsOnSale[] | null
}

export interface TieredPrice {
  id: Id
  /** Pieces of this goods from which on the price holds. */
  quantity: number
  price: number | string
}

/** What is on the shelves of a shop. */
export interface GoodsFigures {
  /** Goods: without stock, on sale, waiting to go on sale. */
  soldOutNum: number
  upNum: number
  waitUpNum: number
  /** Pieces: in all, sold, left. */
  total: number
  soldNum: number
  remainNum: number
}

export interface GoodsCategory {
  id: Id
  name: string
  /** 1 takes in the goods of a deleted category. */
  isDefault?: number
  /** Its place, counted from 0. */
  index?: number
}

export interface GoodsSpecification {
  id: Id
  masterId: Id
  name: string
  filePath: string
  /** The picture of the goods, for a specification without one. */
  masterFilePath?: string
  price?: number | string | null
  residue?: number | string | null
  /** As in `Goods`. */
  stockAsRead?: number
  total?: number
  freeze?: number
}

/** Changes of many goods at once; what is left out stays. */
export interface GoodsBatch {
  ids: Id[]
  /** Put in front of each name. */
  name?: string
  priceOperator?: number
  price?: number | string
  totalOperator?: number
  residue?: number | string
  weightOperator?: number
  weight?: number | string
  initialQuantity?: number | string
  limitQuantity?: number | string
  /** The arrival status. */
  goodsStatus?: number
  freeze?: number
}

export type SpecificationBatch = Pick<
  GoodsBatch,
  'ids' | 'priceOperator' | 'price' | 'totalOperator' | 'residue' | 'weightOperator' | 'weight'
> & { masterId: Id }
