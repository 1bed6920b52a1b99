import type { AddressCopy } from '@/utils/addressCopy'
import type { PaymentData, PayType } from '@/utils/payment'
import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PendingDelivery } from './grouponPendingDelivery'
import type { PageQuery } from './paging'

/** What a carrier tells of a parcel. */
export interface LogisticsInfo {
  time: string
  context: string
}

/** The goods of one group-buy in a parcel. */
export interface DispatchGroup {
  id: Id
  grouponId: Id
  grouponName: string
  /** A value of `groupBuyState`. */
  grouponStatus: number
  pendingDeliveryDto: PendingDelivery[]
}

/** A parcel from a leader to a member. A draft has neither id nor number. All amounts in yuan. */
export interface GrouponDeliveryOrder extends Partial<AddressCopy> {
  id?: Id
  deliveryNo?: string
  /** Values of `dispatchState` and of `dispatchPayment`. */
  deliveryStatus?: number
  payStatus: number
  paymentType: number
  groupDtoList: DispatchGroup[]
  freightAmount?: number | string
  stockpileAmount?: number | string
  couponId?: Id | null
  couponAmount?: number | string | null
  /** Before the coupon. */
  totalAmount?: number | string
  paidAmount?: number | string
  /** The JSON text of the pictures that show the payment. */
  payCertificatePic?: string | null
  logisticsNo?: string | null
  logisticsCompany?: string | null
  logisticsCompanyName?: string | null
  /** Newest first. */
  logisticsInfoDto?: LogisticsInfo[] | null
  createTime?: string
  payTime?: string | null
  shipTime?: string | null
  ownerName?: string
  ownerProfile?: string
  userName?: string
  userProfilePictureUrl?: string
}

/** One that has been saved. */
export type Parcel = GrouponDeliveryOrder & { id: Id }

interface DispatchStatusQuery extends PageQuery {
  deliveryStatus?: number
  deliveryStatusList?: number[]
}

interface DispatchQuery extends DispatchStatusQuery {
  orderBy: 1 | 2
}

type PaidDispatch = GrouponDeliveryOrder & { phoneType: number; payType: PayType }

/** Proposes a parcel for kept goods. */
export const confirmGrouponDeliveryOrder = (deliveryIds: Id[]) =>
  post<GrouponDeliveryOrder>('grouponDeliveryOrder/confirm', { deliveryIds })
export const selectGrouponDeliveryOrder = (query: DispatchQuery) => post<Parcel[]>('grouponDeliveryOrder/select', query)
export const getForUserGrouponDeliveryOrder = (id: Id) =>
  post<GrouponDeliveryOrder>('grouponDeliveryOrder/getForUser', undefined, [id])
export const copyAddressGrouponDeliveryOrder = (id: Id) =>
  post<Partial<AddressCopy>>('grouponDeliveryOrder/copyAddress', undefined, [id])
/** Answers the freight to the record's address, in yuan. */
export const resetFreightAmountGrouponDeliveryOrder = (dispatch: GrouponDeliveryOrder) =>
  post<number | string>('grouponDeliveryOrder/resetFreightAmount', dispatch)
/** Saves a parcel and starts its payment; the answer's `orderNo` is its number. */
export const addGrouponDeliveryOrder = (dispatch: PaidDispatch) =>
  post<PaymentData>('grouponDeliveryOrder/add', dispatch)
/** Starts the payment of a saved one again. */
export const payGrouponDeliveryOrder = (dispatch: PaidDispatch) =>
  post<PaymentData>('grouponDeliveryOrder/pay', dispatch)
export const handlePayErrorGrouponDeliveryOrder = (deliveryNo: string) =>
  post('grouponDeliveryOrder/handlePayError', { deliveryNo })
export const getOneByDeliveryNoGrouponDeliveryOrder = (deliveryNo: string) =>
  post<GrouponDeliveryOrder>('grouponDeliveryOrder/getOneByDeliveryNo', undefined, [deliveryNo])
export const uploadPaymentCertificatePicGrouponDeliveryOrder = (vouchers: { id: Id; payCertificatePic: string }) =>
  post('grouponDeliveryOrder/uploadPaymentCertificatePic', vouchers)
export const cancelGrouponDeliveryOrder = (id: Id) => post('grouponDeliveryOrder/cancel', undefined, [id])
export const refundAgainGrouponDeliveryOrder = (id: Id) => post('grouponDeliveryOrder/refundAgain', undefined, [id])

// These three take the id of a parcel or of an order.
export const remindUserConfirmGrouponDeliveryOrder = (id: Id) =>
  post('grouponDeliveryOrder/remindUserConfirm', undefined, [id])
export const remindGrouponOwnerGrouponDeliveryOrder = (id: Id) =>
  post('grouponDeliveryOrder/remindGrouponOwner', undefined, [id])
export const confirmReceivedGrouponDeliveryOrder = (id: Id) =>
  post('grouponDeliveryOrder/confirmReceived', undefined, [id])

// For whoever sends the parcels.
export const selectForGrouponOwnerGrouponDeliveryOrder = (query: DispatchStatusQuery) =>
  post<Parcel[]>('grouponDeliveryOrder/selectForGrouponOwner', query)
export const getForGrouponOwnerGrouponDeliveryOrder = (id: Id) =>
  post<GrouponDeliveryOrder>('grouponDeliveryOrder/getForGrouponOwner', undefined, [id])
/** Ships it: with its number and its carrier's code. */
export const updateLogisticsInfoGrouponDeliveryOrder = (dispatch: GrouponDeliveryOrder) =>
  post('grouponDeliveryOrder/updateLogisticsInfo', dispatch)
/** Asks the buyers of these orders to have their goods sent. */
export const remindUserDeliveryGrouponDeliveryOrder = (orderIds: Id[]) =>
  post('grouponDeliveryOrder/remindUserDelivery', { orderIds })
