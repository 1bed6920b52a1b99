import type { PaymentData, PayType } from '@/utils/payment'
import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PageQuery } from './paging'

/** A goods in an order of a stall, or in the proposal of one. */
export interface BoothOrderGoods {
  id: Id
  goodsName: string
  goodsFilePath: string
  specName?: string
  /** Yuan. */
  price: number
  quantity: number
  /** 1: given along. */
  gift: number
  /** A value of the code table `GroupCommodityGoodsStatus`. */
  goodsStatus?: number
}

/** What a stall offers for a part of somebody's cart. It goes back whole, with the buyer's choices. */
export interface BoothOrderPreview {
  id: Id
  boothName: string
  /** A value of `collection`. */
  paymentType: number
  /** Yuan. */
  totalAmount: number
  couponId?: Id | null
  couponAmount?: number | null
  remark?: string
  boothOrderGoodsDto: BoothOrderGoods[]
}

/** One purchase at a stall. */
export interface BoothOrder {
  id: Id
  orderNo: string
  /** Its number at the stall; in a queue that of its buyer's ticket. */
  serialNo: number
  /** A value of `stallOrderState`. */
  status: number
  /** A value of `stallPayment`. */
  payStatus?: number
  /** A value of `collection`. */
  paymentType: number
  boothId: Id
  boothName: string
  /** A value of `stallState`. */
  boothStatus: number
  /** A value of `stallKind`. */
  boothType: number
  /** Pieces. */
  quantity: number
  /** Yuan, before the coupon. */
  totalAmount: number
  couponId?: Id | null
  couponAmount?: number | null
  /** What was paid; there once something was. */
  payAmount?: number | null
  remark?: string
  /** The JSON text of its marks, and of the pictures that show what was paid. */
  markContent?: string | null
  payCertificatePic?: string | null
  hasNewProof?: boolean
  createTime: string
  /** Since when its buyer's turn runs: the time to pay counts from here. */
  queueOrderTime?: string | null
  verifyTime?: string | null
  finishTime?: string | null
  /** Spelled so by the server, as is the picture below. */
  trasactionNo?: string | null
  userId: Id
  userName: string
  uerProfile: string
  boothOrderGoodsDto: BoothOrderGoods[]
  giftDtos?: BoothOrderGoods[] | null
}

/** How many orders a stall has, and how many of them wait for something. */
export interface BoothOrderFigures {
  total: number
  waitPayCount: number
  /** To be handed out, and to be confirmed by their buyers. */
  waitChargeOff: number
  waitReceive: number
}

type Payment<Order> = Order & { phoneType: number; payType: PayType | null }
type OrderQuery = PageQuery & { status?: number | null; boothId?: Id }

/** Answers true when the user may order at the stall now. */
export const validateBuyBoothOrder = (boothId: Id) => post<boolean>('boothOrder/validateBuy', undefined, [boothId])
export const confirmBoothOrder = (cartItemIds: Id[], boothId: Id) =>
  post<BoothOrderPreview>('boothOrder/confirm', cartItemIds, [boothId])
export const buyBoothOrder = (preview: Payment<BoothOrderPreview>) => post<PaymentData>('boothOrder/buy', preview)
/** For an order that is still unpaid: the remark and the coupon go along. */
export const payBoothOrder = (order: Payment<BoothOrder>) => post<PaymentData>('boothOrder/pay', order)
export const handlerPayErrorBoothOrder = (payment: { orderNo: string; id?: Id }) =>
  post('boothOrder/handlerPayError', payment)
/** The user's own. */
export const selectBoothOrder = (query: OrderQuery) => post<BoothOrder[]>('boothOrder/select', query)
/** All of a stall, for who runs it. */
export const selectForAdminBoothOrder = (query: OrderQuery & { boothId: Id }) =>
  post<BoothOrder[]>('boothOrder/selectForAdmin', query)
export const getOneBoothOrder = (id: Id) => post<BoothOrder>('boothOrder/getOne', undefined, [id])
/** What the buyer's code holds: whoever hands the goods out scans it. */
export const getOrderCodeBoothOrder = (id: Id) =>
  post<{ id: Id; code: string }>('boothOrder/getOrderCode', undefined, [id])
export const cancelBoothOrder = (id: Id) => post('boothOrder/cancel', undefined, [id])
export const finishBoothOrder = (id: Id) => post('boothOrder/finish', undefined, [id])
export const passQueueBoothOrder = (id: Id) => post('boothOrder/passQueue', undefined, [id])
/** Takes the record read from the order's code. */
export const verifyBoothOrder = (payload: object) => post('boothOrder/verify', payload)
/** `markContent` is the JSON text of the marks. */
export const updateMarkBoothOrder = (mark: { id: Id; markContent: string; boothId?: Id }) =>
  post('boothOrder/updateMark', mark)
export const uploadPaymentCertificatePicBoothOrder = (vouchers: { id: Id; payCertificatePic: string }) =>
  post('boothOrder/uploadPaymentCertificatePic', vouchers)
export const refundAgainBoothOrder = (id: Id) => post('boothOrder/refundAgain', undefined, [id])
export const reminderConfirmBoothOrder = (id: Id) => post('boothOrder/reminderConfirm', undefined, [id])
export const reminderPayBoothOrder = (id: Id) => post('boothOrder/reminderPay', undefined, [id])
export const updateOrderStatusBoothOrder = (change: { status: number; ids: Id[] }) =>
  post('boothOrder/updateOrderStatus', change)
export const getBoothOrderStatisticDataBoothOrder = (boothId: Id) =>
  post<BoothOrderFigures>('boothOrder/getBoothOrderStatisticData', undefined, [boothId])
