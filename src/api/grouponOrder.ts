import type { PaymentData, PayType } from '@/utils/payment'
import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { GrouponOrderPay } from './grouponOrderPay'

/** A goods in an order, or what is given along. */
export interface GrouponOrderGoods {
  id: Id
  goodsFilePath: string
  goodsName: string
  specName?: string
  /** Says whether the choice is to be shown. */
  sku?: string
  price: number | string
  quantity: number
  /** A value of the code table `GroupCommodityGoodsStatus`. */
  goodsStatus?: number
}

/** One member's purchase in one group-buy. Until it has been created, `id` is the server's proposal. */
export interface GrouponOrder {
  id: Id
  /** A value of `collection`. */
  paymentType: number
  grouponId: Id
  grouponName: string
  /** A value of `groupBuyState`. */
  grouponStatus: number
  goodsDtos: GrouponOrderGoods[]
  giftDtos?: GrouponOrderGoods[]
  /** Pieces. */
  quantity: number
  /** Yuan. */
  totalPrice: number | string
  remark?: string
  grouponOrderPayDtos: GrouponOrderPay[]
}

/** What creates the proposed orders: each as it came, with its nodes and goods under a second name. */
export type NewGrouponOrder = GrouponOrder & {
  payParams: GrouponOrderPay[]
  payType: PayType | null
  grouponOrderGoodsParams: GrouponOrderGoods[]
}

/** Proposes one order a group-buy for cart lines; `shareId` credits the sharer through whom the buyer came. */
export const confirmGrouponOrder = (items: { originType: 0; ids: Id[]; originId?: Id; shareId?: Id | null }) =>
  post<GrouponOrder[]>('grouponOrder/confirm', items)
/** Many orders at once take their time, and nobody may try twice. */
export const createGrouponOrder = (orders: NewGrouponOrder[]) =>
  post<PaymentData>('grouponOrder/create', orders, [], { timeout: 30_000 })
/** `markContent` is the JSON text of the marks. */
export const updateMarkGrouponOrder = (mark: { id: Id; markContent: string; grouponId: Id }) =>
  post('grouponOrder/updateMark', mark)
export const batchInsertMarkContentGrouponOrder = (mark: { grouponId: Id; ids: Id[]; markContent: string }) =>
  post('grouponOrder/batchInsertMarkContent', mark)
export const cancelGrouponOrder = (id: Id) => post('grouponOrder/cancel', undefined, [id])
export const getOneGrouponOrder = (id: Id) => post('grouponOrder/getOne', undefined, [id])
export const remindGrouponOwnerGrouponOrder = (id: Id) => post('grouponOrder/remindGrouponOwner', undefined, [id])
export const updateOrderStatusGrouponOrder = (change: { ids: Id[]; status: number }) =>
  post('grouponOrder/updateOrderStatus', change)
