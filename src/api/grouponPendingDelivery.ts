import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PageQuery } from './paging'

/** A goods of an order that its leader keeps until its buyer asks for it. */
export interface PendingDelivery {
  id: Id
  goodsFilePath: string
  goodsName: string
  specName?: string
  goodsPrice: number | string
  quantity: number
  /** 1: given along. */
  gift: number
  /** 0: keeping it costs nothing. */
  stockpileType?: number
  stockpileDays?: number
  overStockpileDays?: number
  /** Yuan. */
  stockpileAmount?: number | string
}

interface OfGroupon {
  grouponName: string
  /** A value of `groupBuyState`, where the server says it. */
  grouponStatus?: number
}

/** The kept goods of one order. */
export interface StockedOrder extends OfGroupon {
  id: Id
  orderId: Id
  orderNo: string
  pendingDeliveryDto: PendingDelivery[]
  /** Whose order it is about: the leader for a member, the member for a leader. */
  ownerName?: string
  ownerProfile?: string
}

export interface StockByGroupon extends OfGroupon {
  orderNum: number
  goodsNum: number
  deliveryOrderGroupDto: StockedOrder[]
}

export interface StockByOwner {
  ownerName: string
  ownerProfile: string
  grouponNum: number
  goodsNum: number
  deliveryOrderGroupDto: StockedOrder[]
}

/** The kept goods of one member. */
export interface StockByUser {
  userName: string
  userProfile: string
  grouponNum: number
  goodsNum: number
  deliveryOrderGroupDto: StockedOrder[]
}

export const selectByGrouponGrouponPendingDelivery = (page: PageQuery) =>
  post<StockByGroupon[]>('grouponPendingDelivery/selectByGroupon', page)
export const selectByOwnerGrouponPendingDelivery = (page: PageQuery) =>
  post<StockByOwner[]>('grouponPendingDelivery/selectByOwner', page)
export const selectByDeliveryGrouponPendingDelivery = (page: PageQuery) =>
  post<StockedOrder[]>('grouponPendingDelivery/selectByDelivery', page)

// What the caller keeps for others.
export const ownerSelectByGrouponGrouponPendingDelivery = (page: PageQuery) =>
  post<StockByGroupon[]>('grouponPendingDelivery/ownerSelectByGroupon', page)
export const ownerSelectByUserGrouponPendingDelivery = (page: PageQuery) =>
  post<StockByUser[]>('grouponPendingDelivery/ownerSelectByUser', page)
export const ownerSelectByDeliveryGrouponPendingDelivery = (page: PageQuery) =>
  post<StockedOrder[]>('grouponPendingDelivery/ownerSelectByDelivery', page)
