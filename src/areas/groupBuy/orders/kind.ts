import { additionallyChargeGroupon, selectPayTypePicGroupon } from '@/api/groupon'
import {
  confirmReceivedGrouponDeliveryOrder,
  remindGrouponOwnerGrouponDeliveryOrder,
  remindUserConfirmGrouponDeliveryOrder,
} from '@/api/grouponDeliveryOrder'
import {
  cancelGrouponOrder,
  deleteGrouponOrder,
  getOneGrouponOrder,
  remindGrouponOwnerGrouponOrder,
  remindUserDeliveryGrouponOrder,
  remindUserPayGrouponOrder,
  selectByUserGrouponOrder,
  uploadPaymentCertificatePicGrouponOrder,
  type PlacedOrder,
} from '@/api/grouponOrder'
import { handlerPayErrorGrouponOrderPay, payGrouponOrderPay, refundAgainGrouponOrderPay } from '@/api/grouponOrderPay'
import { statesOf, type OrderKind } from '@/commerce/orders/orderKind'
import { askWithRefund } from '@/commerce/orders/refunds'
import { toast } from '@/platform/messages'
import { openPage } from '@/platform/page'
import { collection, groupOrderState, paymentKind, paymentState } from '@/utils/codes'
import { dueIn, dueNow, isDue, isPaid, paymentsOf } from './amounts'

type Step =
  | '取消订单'
  | '删除订单'
  | '提醒团长不再加收尾款'
  | '提醒支付'
  | '确认不再加收尾款'
  | '已确认不再加收尾款'
  | '提醒排发'
  | '去排发'
  | '囤货管理'
  | '提醒发货'
  | '去发货'
  | '确认收货'
  | '提醒收货'

const { unpaid, paid, restDue, restPaid, toDispatch, toShip, shipped, received, done, timedOut, cancelled } =
  groupOrderState
const awaiting = 'order/AwaitingPayment'
const onItsWay = 'order/AwaitingShipment'
const completed = 'StallOrderStatus/Completed'
const over = { title: '交易关闭', picture: 'StallOrderStatus/TransactionCancelled', isOver: true }

const seller = '团长'
const reminded = '提醒成功'
const noMoreCharges = 3
const payable: number[] = [unpaid, restDue]
const refundKinds: number[] = [paymentKind.difference, paymentKind.refund]

const goTo = (page: '/pages/MyHoarding/index' | '/pages/sirdarHoarding/index') => () => ({ go: () => openPage(page) })
const closing = ({ additional }: PlacedOrder) =>
  additional === 1 ? ('已确认不再加收尾款' as const) : ('确认不再加收尾款' as const)

/** Online one payment is made at a time; to codes all of it can be sent at once. */
function nextOf(order: PlacedOrder) {
  const [first, ...others] = order.paymentType === collection.platform ? paymentsOf(order).filter(isDue) : []
  return others.length ? dueIn(first!) : undefined
}

/** The orders of group-buys. */
export const groupOrders: OrderKind<PlacedOrder, Step, never> = {
  // Lists bring the payments under another name.
  async read(id) {
    const answer = await getOneGrouponOrder(id)
    return { ...answer, data: answer.data && { ...answer.data, payParams: answer.data.grouponOrderPayDtos } }
  },
  page: '/pages/OrderDetails/index',
  seller,
  bought: { select: selectByUserGrouponOrder, page: '/pages/GroupAllOrders/index' },

  states: statesOf('OrderStatus', {
    [unpaid]: { tone: 'wait', picture: awaiting },
    [paid]: { tone: 'paid', picture: completed },
    [restDue]: { tone: 'due', picture: awaiting },
    [restPaid]: { tone: 'paid', picture: completed },
    [toDispatch]: { tone: 'stock', picture: onItsWay },
    [toShip]: { tone: 'ship', picture: onItsWay },
    [shipped]: { tone: 'way', picture: onItsWay },
    [received]: { tone: 'signed', picture: awaiting },
    [done]: { tone: 'done', picture: completed },
    [timedOut]: over,
    [cancelled]: over,
  }),

  steps: {
    取消订单: (order, { side }) => ({
      title: '取消订单',
      question: askWithRefund(
        '取消后无法恢复，是否确认取消',
        order,
        order.status !== unpaid,
        side === 'buyer' && seller,
      ),
      danger: true,
      onlyAsShown: side === 'seller',
      call: () => cancelGrouponOrder(order.id),
      done: '取消成功',
      to: cancelled,
    }),
    删除订单: ({ id }) => ({
      title: '删除订单',
      question: '确定要删除此订单吗？',
      danger: true,
      call: () => deleteGrouponOrder(id),
      done: '删除成功',
      to: 'gone',
    }),
    提醒团长不再加收尾款: ({ id }) => ({ call: () => remindGrouponOwnerGrouponOrder(id), done: reminded }),
    提醒支付: ({ id, status }) => ({
      call: () => remindUserPayGrouponOrder(id, status === unpaid ? 0 : 1),
      done: reminded,
    }),
    确认不再加收尾款: ({ id, grouponId }) => ({
      title: '不再加收尾款',
      question: '确定不再对此订单的加收尾款吗？',
      done: '操作成功',
      call: () => additionallyChargeGroupon({ addType: noMoreCharges, orderIds: [id], grouponId }),
      shows: { additional: 1 },
    }),
    已确认不再加收尾款: () => ({ go: () => toast('已确认不再加收尾款') }),
    提醒排发: ({ id }) => ({ call: () => remindUserDeliveryGrouponOrder(id), done: reminded }),
    去排发: goTo('/pages/MyHoarding/index'),
    囤货管理: goTo('/pages/sirdarHoarding/index'),
    提醒发货: ({ id }) => ({ call: () => remindGrouponOwnerGrouponDeliveryOrder(id), done: reminded }),
    去发货: goTo('/pages/sirdarHoarding/index'),
    确认收货: ({ id }) => ({
      title: '确认收货',
      question: '请确认已收到货物',
      call: () => confirmReceivedGrouponDeliveryOrder(id),
      done: '确认收货成功',
      to: done,
    }),
    提醒收货: ({ id }) => ({ call: () => remindUserConfirmGrouponDeliveryOrder(id), done: reminded }),
  },

  buttons: {
    buyer: {
      [unpaid]: ['取消订单', '继续支付'],
      [restDue]: ['支付尾款'],
      [paid]: ['提醒团长不再加收尾款'],
      [restPaid]: ['提醒团长不再加收尾款'],
      [toDispatch]: ['去排发'],
      [toShip]: ['提醒发货'],
      [shipped]: ['确认收货'],
      [received]: ['确认收货'],
      [done]: ['删除订单'],
      [timedOut]: ['删除订单'],
      [cancelled]: ['删除订单'],
    },
    seller: {
      [unpaid]: ['取消订单', '提醒支付'],
      [restDue]: ['取消订单', '提醒支付'],
      [paid]: (order) => ['取消订单', closing(order)],
      [restPaid]: (order) => ['取消订单', closing(order)],
      [toDispatch]: ['取消订单', '提醒排发'],
      [toShip]: ['去发货'],
      [shipped]: ['提醒收货'],
      [received]: ['提醒收货'],
    },
  },
  cards: {
    buyer: { [restDue]: ['支付'] },
    seller: {
      [unpaid]: ['提醒支付'],
      [restDue]: ['提醒支付'],
      [toDispatch]: ['囤货管理'],
      [paid]: (order) => [closing(order)],
      [restPaid]: (order) => [closing(order)],
    },
  },

  plain: {
    取消订单: 'everywhere',
    删除订单: 'everywhere',
    已确认不再加收尾款: 'everywhere',
    提醒团长不再加收尾款: 'on cards',
    提醒发货: 'on cards',
    提醒收货: 'on cards',
  },

  pay: {
    due: (order) => (payable.includes(order.status) && paymentsOf(order).some(isDue) ? dueNow(order) : undefined),
    // Of what is charged later a buyer reads only what the button pays: the payments above name the rest.
    barSum: (order, due, side) => ({
      words: `共${order.quantity}件`,
      amount: (side === 'buyer' && order.status === restDue ? nextOf(order) : undefined) ?? due,
    }),
    isAsked: (order) => paymentsOf(order).length > 0,
    made: (order) =>
      paymentsOf(order)
        .filter((node) => isPaid(node) && node.type !== paymentKind.refund)
        .map(({ id }) => id),
    next: nextOf,
    early: '未到尾款支付日期',
    ask: (order, payment) => payGrouponOrderPay({ ...paymentsOf(order).find(isDue)!, ...payment }),
    report: (order, tradeNo) => handlerPayErrorGrouponOrderPay({ id: paymentsOf(order).find(isDue)?.id, tradeNo }),
    window: ({ status, createTime }) => status === unpaid && { since: createTime, minutes: 30 },
    timedOut,
  },
  refund(order) {
    const lost = paymentsOf(order).filter(
      ({ type, status }) => refundKinds.includes(type) && status === paymentState.refundAgain,
    )
    if (!lost.length || order.paymentType !== collection.platform) return undefined
    return () => refundAgainGrouponOrderPay(lost.map(({ id }) => id))
  },
  codes: ({ grouponId }) => selectPayTypePicGroupon([grouponId]),
  saveProofs: uploadPaymentCertificatePicGrouponOrder,
}
