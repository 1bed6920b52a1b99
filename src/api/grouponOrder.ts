import type { PaymentData, PayType } from '@/utils/payment'
import type { Id } from '@/utils/sameId'
import { get, post } from './client'
import type { GrouponOrderPay } from './grouponOrderPay'
import type { PageQuery } from './paging'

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
  /** Where its parcel is: a value of the code table `DispatchStatus`. */
  deliveryStatus?: number
  /** 1: `deliveryStatus` is the one to show. */
  status?: number
  /** 1: given along. */
  gift?: number
}

/** One member's purchase in one group-buy. Until it has been created, `id` is the server's proposal. */
export interface GrouponOrder {
  id: Id
  orderNo?: string
  /** 1: handed over by somebody else. */
  type?: number
  /** A value of `groupOrderState`. */
  status?: number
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

/** An order that has been made. */
export interface PlacedOrder extends GrouponOrder {
  orderNo: string
  status: number
  userId: Id
  userName: string
  userProfile: string
  /** The JSON text of its marks, and of the pictures that show what was paid. */
  markContent?: string | null
  payCertificatePic?: string | null
  hasNewProof?: boolean
  /** 1 once its leader has said that no more will be charged. */
  additional?: number
  /** 1 while it is offered to somebody else. */
  givenStatus?: number
  createTime: string
  orderFinishTime?: string | null
  /** The payments as lists bring them. */
  payParams?: GrouponOrderPay[]
}

/** An order as it is offered to somebody else. */
export interface OfferedOrder extends PlacedOrder {
  /** 0 waiting, 1 accepted, 2 withdrawn. */
  transferOrderStatus: number
  /** The reader offers it. */
  isUser: boolean
  /** What keeping its goods has cost by now: due with their parcel. */
  stockpileAmount?: number
}

/** What creates the proposed orders: each as it came, with its nodes and goods under a second name. */
type NewGrouponOrder = GrouponOrder & {
  payParams: GrouponOrderPay[]
  payType: PayType | null
  grouponOrderGoodsParams: GrouponOrderGoods[]
}

/** How many orders a group-buy has, and how many of them wait for something. */
export interface GrouponOrderFigures {
  total: number
  waitPayCount: number
  waitSupplementCount: number
  waitDeliveryCount: number
}

/** Proposes one order a group-buy for cart lines; `shareId` credits the sharer through whom the buyer came. */
export const confirmGrouponOrder = (items: { originType: 0; ids: Id[]; originId?: Id; shareId?: Id | null }) =>
  post<GrouponOrder[]>('grouponOrder/confirm', items)
export const createGrouponOrder = (orders: NewGrouponOrder[]) => post<PaymentData>('grouponOrder/create', orders)
/** `markContent` is the JSON text of the marks. */
export const updateMarkGrouponOrder = (mark: { id: Id; markContent: string; grouponId: Id }) =>
  post('grouponOrder/updateMark', mark)
export const batchInsertMarkContentGrouponOrder = (mark: { grouponId: Id; ids: Id[]; markContent: string }) =>
  post('grouponOrder/batchInsertMarkContent', mark)
export const cancelGrouponOrder = (id: Id) => post('grouponOrder/cancel', undefined, [id])
/** Takes it out of its buyer's lists. */
export const deleteGrouponOrder = (id: Id) => post('grouponOrder/delete', undefined, [id])
export const getOneGrouponOrder = (id: Id) => post<PlacedOrder | null>('grouponOrder/getOne', undefined, [id])
export const selectByUserGrouponOrder = (query: PageQuery & { status: number | null; grouponId?: Id }) =>
  get<PlacedOrder[]>('grouponOrder/selectByUser', { ...query })
/** The orders of a group-buy, for who helps to run it. */
export const selectGrouponOrder = (query: PageQuery & { status: number | null; grouponId: Id }) =>
  post<PlacedOrder[]>('grouponOrder/select', query)
export const remindGrouponOwnerGrouponOrder = (id: Id) => post('grouponOrder/remindGrouponOwner', undefined, [id])
export const getStatisticDataGrouponOrder = (grouponId: Id) =>
  get<GrouponOrderFigures>('grouponOrder/getStatisticData', undefined, [grouponId])
/** `kind` 0 for the first payment, 1 for a later one. With 1, `id` may also be that of a parcel that is still unpaid. */
export const remindUserPayGrouponOrder = (id: Id, kind: 0 | 1) =>
  post('grouponOrder/remindUserPay', undefined, [id, kind])
export const remindUserDeliveryGrouponOrder = (id: Id) => post('grouponOrder/remindUserDelivery', undefined, [id])
export const updateOrderStatusGrouponOrder = (change: { ids: Id[]; status: number }) =>
  post('grouponOrder/updateOrderStatus', change)
/** Makes one order of several of a member's. */
export const mergeOrderGrouponOrder = (ids: Id[]) => post('grouponOrder/mergeOrder', { ids })
/** `payCertificatePic` is the JSON text of the pictures' addresses. */
export const uploadPaymentCertificatePicGrouponOrder = (vouchers: { id: Id; payCertificatePic: string }) =>
  post('grouponOrder/uploadPaymentCertificatePic', vouchers)

/** Offers it to whoever gets the answered record first. */
export const startTransferOrderGrouponOrder = (id: Id) => post<Id>('grouponOrder/startTransferOrder', undefined, [id])
export const viewTransferOrderGrouponOrder = (recordId: Id) =>
  post<OfferedOrder | null>('grouponOrder/viewTransferOrder', undefined, [recordId])
export const cancelTransferOrderGrouponOrder = (recordId: Id) =>
  post('grouponOrder/cancelTransferOrder', undefined, [recordId])
/** `payType` 4 where the leader collects by own codes: nothing is paid here. */
export const receiveTransferOrderGrouponOrder = (recordId: Id, payType: PayType | 4) =>
  post<PaymentData>('grouponOrder/receiveTransferOrder', undefined, [recordId, payType])
export const transferPayFailGrouponOrder = (recordId: Id) => post('grouponOrder/transferPayFail', undefined, [recordId])
