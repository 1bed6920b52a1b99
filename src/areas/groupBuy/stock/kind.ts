import {
  cancelGrouponDeliveryOrder,
  confirmReceivedGrouponDeliveryOrder,
  refundAgainGrouponDeliveryOrder,
  remindGrouponOwnerGrouponDeliveryOrder,
  remindUserConfirmGrouponDeliveryOrder,
  type GrouponDeliveryOrder,
  type Parcel,
} from '@/api/grouponDeliveryOrder'
import { remindUserPayGrouponOrder } from '@/api/grouponOrder'
import { openTracking } from '@/commerce/delivery/openTracking'
import { statesOf, type ButtonTable, type OrderSide, type OrderState } from '@/commerce/orders/orderKind'
import { askWithRefund, isWithSeller, refundFrom } from '@/commerce/orders/refunds'
import { toast } from '@/platform/messages'
import { collection, dispatchPayment, dispatchState } from '@/utils/codes'
import { dueFor, isPayable } from './dispatchMoney'

type Step = '取消排发' | '提醒发货' | '查看物流' | '确认收货' | '提醒支付' | '提醒收货' | '删除'
export type ParcelWay = '查看付款码' | '去发货' | '发货'

const { unpaid, toShip, shipped, received, cancelled, done } = dispatchState
const { due, paying, refundAgain } = dispatchPayment
const reminded = '已发送提醒'
const leader = '团长'

const states: Record<number, Partial<OrderState>> = {
  [unpaid]: { label: '待支付', tone: 'wait' },
  [toShip]: { tone: 'ship' },
  [shipped]: { tone: 'way' },
  [received]: { tone: 'signed' },
  [done]: { tone: 'done' },
}
/** As their reader calls them. */
export const parcelStates: Record<OrderSide, ReturnType<typeof statesOf>> = {
  buyer: statesOf('DispatchStatus', { ...states, [cancelled]: { label: '已取消' } }),
  seller: statesOf('DispatchStatus', states),
}

/** Whom the member of a parcel that was called off asks for what went to their leader's own codes, if anything did. */
export function whomToAskFor(parcel: GrouponDeliveryOrder) {
  if (parcel.deliveryStatus !== cancelled || parcel.paymentType !== collection.ownCodes) return ''
  if (isWithSeller(parcel, false)) return refundFrom(leader)
  return dueFor(parcel) ? `如已付款，请联系${leader}` : ''
}

/** The parcels that members ask their leaders for. */
export const parcels: ButtonTable<Parcel, Step, ParcelWay> = {
  steps: {
    取消排发: (parcel, { side }) => ({
      question: askWithRefund('确定要取消排发吗？', parcel, dueFor(parcel) > 0, side === 'buyer' && leader),
      call: () => cancelGrouponDeliveryOrder(parcel.id),
      done: '取消排发成功',
      to: cancelled,
    }),
    提醒发货: ({ id }) => ({ call: () => remindGrouponOwnerGrouponDeliveryOrder(id), done: reminded }),
    查看物流: (parcel) => ({ go: () => openTracking(parcel) }),
    确认收货: ({ id }, { onPage }) => ({
      ...(onPage
        ? { question: '请确保您已收到货物', done: '已确认收货' }
        : { question: '【警惕“提前”等提前签收行为，以免钱财损失。】', confirmText: '确认收货', done: '' }),
      call: () => confirmReceivedGrouponDeliveryOrder(id),
      to: done,
    }),
    提醒支付: (parcel) => ({
      // Reminded to pay, its member would do so a second time.
      question: isWithSeller(parcel, false) ? '买家已上传付款凭证，确定没有收到款项吗？' : undefined,
      call: () => remindUserPayGrouponOrder(parcel.id, 1),
      done: reminded,
    }),
    提醒收货: ({ id }, { onPage }) => ({
      call: () => remindUserConfirmGrouponDeliveryOrder(id),
      done: onPage ? reminded : '提醒成功',
    }),
    删除: () => ({ go: () => toast('开发中') }),
  },

  buttons: {
    buyer: {
      [unpaid]: ['取消排发', '去支付'],
      [toShip]: ['取消排发', '去支付', '提醒发货', '查看付款码'],
      [shipped]: ['确认收货'],
    },
    seller: {
      [unpaid]: ['提醒支付'],
      [toShip]: ['取消排发', '提醒支付', '发货'],
      [shipped]: ['提醒支付', '提醒收货'],
      [received]: ['提醒支付'],
      [done]: ['提醒支付'],
      [cancelled]: ['删除'],
    },
  },
  cards: {
    buyer: {
      [unpaid]: ['继续支付'],
      [toShip]: ['继续支付', '提醒发货'],
      [shipped]: ['查看物流', '确认收货'],
      [received]: ['查看物流'],
    },
    seller: {
      [toShip]: ['取消排发', '去发货'],
      [shipped]: ['查看物流', '提醒收货'],
      [received]: ['查看物流'],
      [done]: [],
      [cancelled]: [],
    },
  },

  offered: {
    // A draft has no id yet.
    取消排发: ({ id }) => Boolean(id),
    继续支付: isPayable,
    去支付: isPayable,
    查看付款码: ({ paymentType }) => paymentType === collection.ownCodes,
    提醒支付: ({ payStatus }) => payStatus === due || payStatus === paying,
  },
  plain: {
    取消排发: 'everywhere',
    提醒发货: 'everywhere',
    查看物流: 'everywhere',
    查看付款码: 'everywhere',
    删除: 'everywhere',
  },
  filled: ['提醒支付'],

  refund: ({ id, payStatus, paymentType }) =>
    payStatus === refundAgain && paymentType === collection.platform
      ? () => refundAgainGrouponDeliveryOrder(id)
      : undefined,
}
