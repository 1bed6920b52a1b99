import type { PaymentData, PayType } from '@/utils/payment'
import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { LogisticsInfo } from './grouponDeliveryOrder'
import type { PageQuery } from './paging'

/** One payment of an order; yuan. */
export interface PersonalStoreOrderPay {
  id: Id
  name?: string
  /** 2 paid, anything else is still due. */
  status: number
  payAmount?: number | null
  totalAmount?: number | null
  payTime?: string | null
}

export interface PersonalStoreOrderGoods {
  id: Id
  filePath: string
  goodsName: string
  specName?: string
  price: number | string
  quantity: number
}

/** A purchase as a store proposes it. It goes back whole, with the buyer's choices. Amounts are yuan. */
export interface PersonalStoreOrderDraft {
  orderNo: string
  storeId: Id
  storeName: string
  /** A value of `storeState`. */
  storeStatus: number
  /** A value of `collection`. */
  paymentType: number
  /** Pieces. */
  quantity: number
  goodsAmount: number
  postageAmount: number | null
  /** Goods and freight, before the coupon. */
  totalAmount: number
  couponId?: Id | null
  couponAmount?: number | null
  remark?: string
  orderGoods: PersonalStoreOrderGoods[]
  /** Where it goes; nothing while the buyer has no address that the store delivers to. */
  addressId?: Id | null
  receivePerson?: string
  receivePhone?: string
  receiveAddress?: string
  receiveAddressDetail?: string
}

/** One purchase in a personal store. */
export interface PersonalStoreOrder extends PersonalStoreOrderDraft {
  id: Id
  /** A value of `storeOrderState`. */
  status: number
  userId: Id
  userName: string
  userNickname?: string
  userProfile: string
  /** The JSON text of its marks, and of the pictures that show what was paid. */
  markContent?: string | null
  payCertificatePic?: string | null
  hasNewProof?: boolean
  orderPays: PersonalStoreOrderPay[]
  /** The same payments, as the list of times has them. */
  grouponOrderPayDtos?: PersonalStoreOrderPay[]
  logisticsNo?: string | null
  /** The carrier's code. */
  logisticsCompany?: string | null
  logisticsCompanyName?: string | null
  /** Newest first. */
  logisticsInfoDto?: LogisticsInfo[] | null
  createTime: string
  orderFinishTime?: string | null
  /** Under which it is being handed over; spelled so by the server. */
  tranferRecordId?: Id | null
}

/** What buyers have paid to a store. */
export interface PersonalStoreOrderFigures {
  orderUserNum: number
  /** Yuan. */
  totalAmount: number
  orderNum: number
}

interface StoreOrderQuery extends PageQuery {
  storeId: Id
  status?: number | null
  /** "1" number, "2" phone, "3" receiver, "4" address, "5" buyer, "6" remark, "7" mark. */
  filterType?: string
  filterWord?: string
}

/** How a parcel goes: `deliveryType` 0 with a carrier, 1 without. */
interface StoreDelivery {
  deliveryType: 0 | 1
  logisticsNo: string
  logisticsCompany: string
}

export const confirmPersonalStoreOrder = (items: { originId: Id; ids: Id[]; originType?: 0 }) =>
  post<PersonalStoreOrderDraft>('personalStoreOrder/confirm', items)
/** Answers the freight to the draft's new address, in yuan. */
export const resetPostageAmountPersonalStoreOrder = (draft: PersonalStoreOrderDraft) =>
  post<number>('personalStoreOrder/resetPostageAmount', draft)
export const createOrderPersonalStoreOrder = (draft: PersonalStoreOrderDraft & { payType: PayType | null }) =>
  post<PaymentData>('personalStoreOrder/createOrder', draft)
export const continuePayPersonalStoreOrder = (payment: { id: Id; phoneType: number; payType: PayType }) =>
  post<PaymentData>('personalStoreOrder/continuePay', payment)

/** The user's own. */
export const selectPersonalStoreOrder = (query: PageQuery & { status: number | null }) =>
  post<PersonalStoreOrder[]>('personalStoreOrder/select', query)
/** A store's, for who helps to run it. */
export const selectForStorePersonalStoreOrder = (query: StoreOrderQuery) =>
  post<PersonalStoreOrder[]>('personalStoreOrder/selectForStore', query)
export const selectPersonalStoreOrderById = (id: Id) =>
  post<PersonalStoreOrder>('personalStoreOrder/select', undefined, [id])
export const selectStatisticDataPersonalStoreOrder = (storeId: Id) =>
  post<PersonalStoreOrderFigures>('personalStoreOrder/selectStatisticData', { storeId })

export const cancelPersonalStoreOrder = (order: PersonalStoreOrder) => post('personalStoreOrder/cancel', order)
export const confirmReceivePersonalStoreOrder = (order: PersonalStoreOrder) =>
  post('personalStoreOrder/confirmReceive', order)
export const remindDeliveryPersonalStoreOrder = (order: PersonalStoreOrder) =>
  post('personalStoreOrder/remindDelivery', order)
export const remindPayPersonalStoreOrder = (order: PersonalStoreOrder) => post('personalStoreOrder/remindPay', order)
/** Takes the order or its id alone. */
export const remindConfirmPersonalStoreOrder = (order: PersonalStoreOrder | Id) =>
  post('personalStoreOrder/remindConfirm', order)
/** Out of the lists of one side: 0 the store's, 1 the buyer's. */
export const deletePersonalStoreOrder = (id: Id, side: 0 | 1) =>
  post('personalStoreOrder/delete', undefined, [id, side])
/** `receivedAmount` is what the seller has found on their own codes, once its buyer has sent a proof. */
export const updatePostagePersonalStoreOrder = (change: { id: Id; postageAmount: number; receivedAmount?: number }) =>
  post('personalStoreOrder/updatePostage', change)
export const batchUpdateOrderStatusPersonalStoreOrder = (change: { storeId: Id; ids: Id[]; status: number }) =>
  post('personalStoreOrder/batchUpdateOrderStatus', change)
/** `markContent` is the JSON text of all marks of an order. */
export const updateMarkPersonalStoreOrder = (mark: { storeId: Id; id: Id; markContent: string }) =>
  post('personalStoreOrder/updateMark', mark)
/** Adds to each of the orders what it lacks of the marks. */
export const batchUpdateMarkPersonalStoreOrder = (mark: { storeId: Id; ids: Id[]; markContent: string }) =>
  post('personalStoreOrder/batchUpdateMark', mark)
export const uploadPaymentCertificatePicPersonalStoreOrder = (vouchers: { id: Id; payCertificatePic: string }) =>
  post('personalStoreOrder/uploadPaymentCertificatePic', vouchers)
export const changeReceiveAddressPersonalStoreOrder = (order: PersonalStoreOrder) =>
  post('personalStoreOrder/changeReceiveAddress', order)
export const deliveryPersonalStoreOrder = (order: PersonalStoreOrder & StoreDelivery) =>
  post('personalStoreOrder/delivery', order)
/** Where `downloadFile` finds the workbook of a store's orders. */
export const exportPersonalStoreOrder = '/v1/system/personalStoreOrder/export'
/** Offers it to whoever gets the answered record first. */
export const startTransferOrderPersonalStoreOrder = (id: Id) =>
  post<Id>('personalStoreOrder/startTransferOrder', undefined, [id])
