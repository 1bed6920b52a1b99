import { ref } from 'vue'
import { isOutage, reasonText, toastTimeout } from '@/api/reasonText'
import type { ApiResponse } from '@/api/request'
import { useBusy } from '@/composables/useBusy'
import { emitAppEvent } from '@/platform/events'
import { toast } from '@/platform/messages'
import { replacePage, usePage, type PagePath } from '@/platform/page'
import type { PaymentData, PayType } from '@/utils/payment'
import { payOnline } from './payOnline'

interface Checkout {
  create: () => Promise<ApiResponse<PaymentData>>
  /** Nothing where the seller collects the money. */
  provider: () => PayType | null
  /** Tells the server that a payment did not go through. */
  report: (tradeNo: string) => Promise<unknown>
  /** Where the orders wait, paid or not: the page's place is taken by it. */
  ordersPage: PagePath
}

/**
 * Makes orders and pays them. Never twice from one page: without an answer the orders may exist, and are looked for where
 * they would be.
 */
export function useCheckout({ create, provider, report, ordersPage }: Checkout) {
  const { isOnTop } = usePage()
  const { busy, run } = useBusy()
  const isSoldOut = ref(false)

  /** Whoever has gone back meanwhile is left in peace: the orders wait for payment. */
  const leave = async () => void (isOnTop() && (await replacePage(ordersPage)))

  async function order() {
    const answer = await create().catch((reason) => {
      toastTimeout(reason, '订单提交超时，请到全部订单查看')
      if (isOutage(reason)) void leave()
      else isSoldOut.value = reasonText(reason).includes('库存')
    })
    if (!isOnTop()) emitAppEvent('cart-outdated')
    if (!answer) return
    if (!isOnTop()) return toast('订单已提交，请到全部订单查看')
    const by = provider()
    if (by === null) return leave()
    const isPaid = await payOnline(answer.data, by)
    if (isPaid) toast('支付成功')
    else if (answer.data?.orderNo) report(answer.data.orderNo).catch((reason) => console.warn('Not reported', reason))
    await leave()
  }

  function submit() {
    if (isSoldOut.value) return
    if (busy.value) return toast('支付中,请勿重复提交')
    void run(order)
  }

  return { busy, isSoldOut, submit }
}
