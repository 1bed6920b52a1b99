import { selectPayTypePicBooth } from '@/api/booth'
import {
  cancelBoothOrder,
  finishBoothOrder,
  getOneBoothOrder,
  handlerPayErrorBoothOrder,
  passQueueBoothOrder,
  payBoothOrder,
  refundAgainBoothOrder,
  reminderConfirmBoothOrder,
  reminderPayBoothOrder,
  selectBoothOrder,
  uploadPaymentCertificatePicBoothOrder,
  type BoothOrder,
} from '@/api/boothOrder'
import { statesOf, type OrderKind } from '@/commerce/orders/orderKind'
import { askWithRefund } from '@/commerce/orders/refunds'
import { confirmDialog, toast } from '@/platform/messages'
import { collection, stallKind, stallOrderState, stallPayment } from '@/utils/codes'
import { dueOf, toFen } from '@/utils/money'
import { callNumber } from '../callNumber'

type Step = '取消订单' | '确认收货' | '提醒支付' | '提醒收货' | '过号' | '叫号' | '删除订单'

const { unpaid, toVerify, timedOut, cancelled, verified, done, passed } = stallOrderState
const seller = '摊主'
const over = { picture: 'StallOrderStatus/TransactionCancelled', isOver: true }

/** The orders of stalls. */
export const stallOrders: OrderKind<BoothOrder, Step, '核销码' | '核销'> = {
  read: getOneBoothOrder,
  page: '/pages/StallOrderDetail/index',
  seller,
  bought: { select: selectBoothOrder, page: '/pages/StallAllOrders/index' },
  states: statesOf('StallOrderStatus', {
    [unpaid]: { tone: 'wait', picture: 'StallOrderStatus/AwaitingPayment' },
    [toVerify]: { tone: 'ship', picture: 'StallOrderStatus/PendingVerification' },
    [verified]: { tone: 'way', picture: 'StallOrderStatus/AwaitingReceipt' },
    [done]: { tone: 'done', picture: 'StallOrderStatus/Completed' },
    [timedOut]: over,
    [cancelled]: over,
    [passed]: { isOver: true },
  }),

  steps: {
    取消订单: (order, { side, onPage }) => ({
      title: onPage ? '提示' : '取消订单',
      question: askWithRefund(
        onPage ? '确定要取消订单吗？' : '取消后无法恢复，是否确认取消',
        order,
        order.status !== unpaid,
        side === 'buyer' && seller,
      ),
      danger: true,
      onlyAsShown: side === 'seller',
      call: () => cancelBoothOrder(order.id),
      done: '取消成功',
      to: cancelled,
    }),
    确认收货: ({ id }, { onPage }) => ({
      question: '请确保已收到货物后再进行确认收货',
      call: () => finishBoothOrder(id),
      done: onPage ? '确认成功' : '已确认收货',
      to: done,
    }),
    提醒支付: ({ id }) => ({ call: () => reminderPayBoothOrder(id), done: '提醒成功' }),
    提醒收货: ({ id }) => ({ call: () => reminderConfirmBoothOrder(id), done: '提醒成功' }),
    // The question covers the order: it says whose number will be worth nothing.
    过号: (order) => ({
      title: '过号',
      question: askWithRefund(`${order.serialNo}号，确定要过号吗？`, order, true),
      danger: true,
      onlyAsShown: true,
      call: () => passQueueBoothOrder(order.id),
      done: '已过号',
      shows: { status: passed },
    }),
    叫号: ({ serialNo }) => ({ go: () => callNumber(`请${serialNo}号到摊位核销`) }),
    删除订单: (_, { onPage }) => ({
      async go() {
        if (!onPage) toast('删除订单开发中')
        else if (await confirmDialog('确定要删除订单吗？', { danger: true })) toast('删除功能开发中')
      },
    }),
  },

  buttons: {
    buyer: {
      [unpaid]: ['取消订单', '继续支付'],
      [toVerify]: ['核销码'],
      [verified]: ['确认收货'],
      [timedOut]: ['删除订单'],
      [cancelled]: ['删除订单'],
      [done]: ['删除订单'],
      [passed]: ['删除订单'],
    },
    seller: {
      [unpaid]: ['取消订单', '提醒支付'],
      // Numbers are called where people stand in a line.
      [toVerify]: ({ boothType }) =>
        boothType === stallKind.queue ? ['取消订单', '过号', '叫号', '核销'] : ['取消订单', '核销'],
      [verified]: ['提醒收货'],
      [timedOut]: ['删除订单'],
      [cancelled]: ['删除订单'],
      [done]: ['删除订单'],
      [passed]: ['删除订单'],
    },
  },

  plain: { 删除订单: 'everywhere', 提醒收货: 'on cards' },

  pay: {
    due: ({ status, totalAmount, couponAmount }) =>
      status === unpaid ? dueOf(toFen(totalAmount), toFen(couponAmount)) : undefined,
    ask: (order, payment) => payBoothOrder({ ...order, ...payment }),
    report: ({ id }, orderNo) => handlerPayErrorBoothOrder({ id, orderNo }),
    // Who ordered from a line has less time: others wait behind them.
    window: ({ status, queueOrderTime, createTime }) =>
      status === unpaid &&
      (queueOrderTime ? { since: queueOrderTime, minutes: 15 } : { since: createTime, minutes: 30 }),
    timedOut,
    providerForSellers: true,
  },
  paid: ({ payAmount }) => toFen(payAmount),
  refund: ({ id, payStatus, paymentType }) =>
    payStatus === stallPayment.refundLost && paymentType === collection.platform
      ? () => refundAgainBoothOrder(id)
      : undefined,
  codes: ({ boothId }) => selectPayTypePicBooth(boothId),
  saveProofs: uploadPaymentCertificatePicBoothOrder,
}
