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
  /** Gets the provider; nothing where the seller collects the money. */
  create: (payType: PayType | null) => Promise<ApiResponse<PaymentData>>
  isOnline: () => boolean
  /** What the page can mend by itself before the next try. */
  refused?: (reason: string) => unknown
  /** Tells the server that a payment did not go through. */
  report: (tradeNo: string) => Promise<unknown>
  /** Where the orders wait, paid or not: the page's place is taken by it. */
  ordersPage: PagePath
  /** Said after a payment that did not go through. */
  unpaid?: string
  /** Goods that are sold out may be back for the next try from the same page. */
  mayReturn?: boolean
}

/**
 * Makes orders and pays them. Never twice from one page: without an answer the orders may exist, and are looked for where
 * they would be.
 */
export function useCheckout(checkout: Checkout) {
  const { create, isOnline, refused, report, ordersPage, unpaid, mayReturn = false } = checkout
  const { isOnTop } = usePage()
  const { busy, run } = useBusy()
  const provider = ref<PayType>(1)
  const isSoldOut = ref(false)

  /** Whoever has gone back meanwhile is left in peace: the orders wait for payment. */
  const leave = async () => void (isOnTop() && (await replacePage(ordersPage)))

  async function order() {
    const by = isOnline() ? provider.value : null
    const answer = await create(by).catch((reason) => {
      toastTimeout(reason, '订单提交超时，请到全部订单查看')
      if (isOutage(reason)) return void leave()
      isSoldOut.value = !mayReturn && reasonText(reason).includes('库存')
      refused?.(reasonText(reason))
    })
    if (!isOnTop()) emitAppEvent('cart-outdated')
    if (!answer) return
    if (!isOnTop()) return toast('订单已提交，请到全部订单查看')
    if (by === null) return leave()
    const isPaid = await payOnline(answer.data, by)
    if (isPaid || unpaid) toast(isPaid ? '支付成功' : unpaid!)
    if (!isPaid && answer.data?.orderNo)
      report(answer.data.orderNo).catch((reason) => console.warn('Not reported', reason))
    await leave()
  }

  function submit() {
    if (isSoldOut.value) return
    if (busy.value) return toast('支付中,请勿重复提交')
    void run(order)
  }

  return { provider, busy, isSoldOut, submit }
}
