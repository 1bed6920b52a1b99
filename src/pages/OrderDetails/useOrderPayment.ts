import type { PlacedOrder } from '@/api/grouponOrder'
import { handlerPayErrorGrouponOrderPay, payGrouponOrderPay } from '@/api/grouponOrderPay'
import { isDue } from '@/areas/groupBuy/orders/amounts'
import { usePayAgain } from '@/commerce/checkout/usePayAgain'
import { toast } from '@/platform/messages'
import { goBack, replacePage, usePage } from '@/platform/page'
import { groupOrderState } from '@/utils/codes'
import { getPhoneType, type PayType } from '@/utils/payment'

const { timedOut, cancelled } = groupOrderState
const ordersPage = '/pages/GroupAllOrders/index'

/** Pays what is due of an order online, once, and goes to where all orders stand. */
export function useOrderPayment(order: () => PlacedOrder, provider: () => PayType, follow: () => Promise<unknown>) {
  const { pathBelow } = usePage()
  // A list that lies below already hears of it; a second one above it would leave an old one to go back to.
  const payment = usePayAgain({
    follow,
    isClosed: () => order().status === timedOut || order().status === cancelled,
    leave: () => (pathBelow() === ordersPage ? goBack() : replacePage(ordersPage)),
  })

  function pay() {
    const node = order().grouponOrderPayDtos?.find(isDue)
    if (!node) return toast('未到尾款支付日期')
    const payType = provider()
    return payment.pay({
      provider: payType,
      ask: () => payGrouponOrderPay({ ...node, phoneType: getPhoneType(), payType }),
      report: (tradeNo) => handlerPayErrorGrouponOrderPay({ id: node.id, tradeNo }),
    })
  }

  return { busy: payment.busy, pay }
}
