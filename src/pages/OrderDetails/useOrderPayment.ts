import type { PlacedOrder } from '@/api/grouponOrder'
import { handlerPayErrorGrouponOrderPay, payGrouponOrderPay } from '@/api/grouponOrderPay'
import { isOutage, toastTimeout } from '@/api/reasonText'
import { isDue } from '@/areas/groupBuy/orders/amounts'
import { payOnline } from '@/commerce/checkout/payOnline'
import { useBusy } from '@/composables/useBusy'
import { toast } from '@/platform/messages'
import { goBack, replacePage, usePage } from '@/platform/page'
import { getPhoneType, type PayType } from '@/utils/payment'

const ordersPage = '/pages/GroupAllOrders/index'

/** Pays what is due of an order online, once, and goes to where all orders stand. */
export function useOrderPayment(provider: () => PayType, follow: () => Promise<unknown>) {
  const { isOnTop, pathBelow } = usePage()
  const { busy, run } = useBusy()

  /** A list that lies below already hears of it; a second one above it would leave an old one to go back to. */
  async function leave() {
    if (!isOnTop()) return
    if (pathBelow() === ordersPage) await goBack()
    else await replacePage(ordersPage)
  }

  const pay = (order: PlacedOrder) =>
    run(async () => {
      const node = order.grouponOrderPayDtos?.find(isDue)
      if (!node) return toast('未到尾款支付日期')
      const payType = provider()
      let isLost = false
      const answer = await payGrouponOrderPay({ ...node, phoneType: getPhoneType(), payType }).catch((reason) => {
        isLost = isOutage(reason)
        toastTimeout(reason)
      })
      // Refused, the coupon may be spent or the order closed: the page shows what holds. After a broken line the next
      // try costs what this one would have.
      if (!answer) return isLost || follow()
      const { orderNo } = answer.data
      // Whoever has gone back meanwhile is not asked for money out of nowhere.
      const isPaid = isOnTop() && (await payOnline(answer.data, payType))
      if (!isPaid && orderNo) {
        await handlerPayErrorGrouponOrderPay({ id: node.id, tradeNo: orderNo }).catch((reason) =>
          console.warn('Not reported', reason),
        )
      }
      if (isOnTop()) toast(isPaid ? '支付成功' : '已取消支付')
      await follow()
      await leave()
    })

  return { busy, pay }
}
