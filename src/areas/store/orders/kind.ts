import { selectPayTypePicPersonalStore } from '@/api/personalStore'
import {
  cancelPersonalStoreOrder,
  confirmReceivePersonalStoreOrder,
  continuePayPersonalStoreOrder,
  deletePersonalStoreOrder,
  remindConfirmPersonalStoreOrder,
  remindDeliveryPersonalStoreOrder,
  remindPayPersonalStoreOrder,
  selectPersonalStoreOrder,
  selectPersonalStoreOrderById,
  uploadPaymentCertificatePicPersonalStoreOrder,
  type PersonalStoreOrder,
} from '@/api/personalStoreOrder'
import { payFailPersonalStoreOrderPay } from '@/api/personalStoreOrderPay'
import { statesOf, type OrderKind } from '@/commerce/orders/orderKind'
import { askWithRefund } from '@/commerce/orders/refunds'
import { storeOrderState } from '@/utils/codes'
import { yuanText } from '@/utils/money'
import { dueNow, paidFor } from './amounts'
import { isNodePaid } from './states'

type Step = '取消订单' | '提醒支付' | '提醒发货' | '确认收货' | '提醒收货' | '删除订单'

const { unpaid, restDue, paid, toShip, shipped, received, done, timedOut, cancelled } = storeOrderState
const awaiting = 'order/AwaitingPayment'
const onItsWay = 'order/AwaitingShipment'
const completed = 'StallOrderStatus/Completed'
const over = 'StallOrderStatus/TransactionCancelled'
const seller = '店长'
const reminded = '提醒成功'

/** The orders of personal stores. */
export const storeOrders: OrderKind<PersonalStoreOrder, Step, '去发货' | '修改运费'> = {
  read: selectPersonalStoreOrderById,
  page: '/pages/StoreOrders/index',
  seller,
  bought: { select: selectPersonalStoreOrder, page: '/pages/StoreAllOrder/index' },

  // An order under "已取消" must not read "超时关闭": the two ends are called as their tabs are.
  states: statesOf('ShopOrderStatus', {
    [unpaid]: { tone: 'wait', picture: awaiting },
    [restDue]: { title: '待补款', tone: 'due', picture: awaiting },
    [paid]: { tone: 'paid', picture: completed },
    [toShip]: { tone: 'ship', picture: onItsWay },
    [shipped]: { tone: 'way', picture: onItsWay },
    [received]: { title: '已签收', tone: 'signed', picture: awaiting },
    [done]: { tone: 'done', picture: completed },
    [timedOut]: { label: '已关闭', title: '交易关闭', picture: over, isOver: true },
    [cancelled]: { label: '已取消', title: '交易取消', picture: over, isOver: true },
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
      call: () => cancelPersonalStoreOrder(order),
      done: '取消成功',
      to: cancelled,
    }),
    提醒支付: (order) => ({ call: () => remindPayPersonalStoreOrder(order), done: reminded }),
    提醒发货: (order) => ({ call: () => remindDeliveryPersonalStoreOrder(order), done: reminded }),
    确认收货: (order) => ({
      title: '确认收货',
      question: '请确认已收到货物',
      call: () => confirmReceivePersonalStoreOrder(order),
      done: '确认收货成功',
      to: done,
    }),
    // From a list the backend takes the id alone.
    提醒收货: (order, { onPage }) => ({
      call: () => remindConfirmPersonalStoreOrder(onPage ? order : order.id),
      done: reminded,
    }),
    // Each side deletes an order from its own lists only.
    删除订单: ({ id }, { side }) => ({
      title: '删除订单',
      question: '确定要删除此订单吗？',
      danger: true,
      call: () => deletePersonalStoreOrder(id, side === 'seller' ? 0 : 1),
      done: '删除成功',
      to: 'gone',
    }),
  },

  buttons: {
    buyer: {
      [unpaid]: ['取消订单', '继续支付'],
      [restDue]: ['支付尾款'],
      [paid]: ['提醒发货'],
      [toShip]: ['提醒发货'],
      [shipped]: ['确认收货'],
      [received]: ['确认收货'],
      [done]: ['删除订单'],
      [timedOut]: ['删除订单'],
      [cancelled]: ['删除订单'],
    },
    seller: {
      [unpaid]: ['取消订单', '修改运费', '提醒支付'],
      [restDue]: ['取消订单', '修改运费', '提醒支付'],
      [paid]: ['取消订单', '去发货'],
      [toShip]: ['取消订单', '去发货'],
      [shipped]: ['提醒收货'],
      [received]: ['提醒收货'],
      [done]: ['删除订单'],
      [timedOut]: ['删除订单'],
      [cancelled]: ['删除订单'],
    },
  },
  cards: {
    buyer: { [restDue]: ['支付'], [paid]: [] },
    seller: { [paid]: ['去发货'], [toShip]: ['去发货'] },
  },

  plain: { 删除订单: 'everywhere', 提醒发货: 'on cards', 提醒收货: 'on cards' },

  pay: {
    due: dueNow,
    barSum(order, due) {
      const paid = paidFor(order)
      return { words: paid ? `已付 ¥${yuanText(paid)}` : `共${order.quantity}件`, amount: due }
    },
    made: ({ orderPays }) => (orderPays ?? []).filter(isNodePaid).map(({ id }) => id),
    ask: ({ id }, payment) => continuePayPersonalStoreOrder({ id, ...payment }),
    report: ({ id }, tradeNo) => payFailPersonalStoreOrderPay({ id, tradeNo }),
    window: ({ status, createTime }) => status === unpaid && { since: createTime, minutes: 30 },
    timedOut,
    providerForSellers: true,
  },
  paid: paidFor,
  codes: ({ storeId }) => selectPayTypePicPersonalStore(storeId),
  saveProofs: uploadPaymentCertificatePicPersonalStoreOrder,
}
