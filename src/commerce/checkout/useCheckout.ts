import { ref } from 'vue'
import { quietly } from '@/api/quietly'
import { isOutage, mayBeDone, reasonText, toastTimeout } from '@/api/reasonText'
import { isAboutStock } from '@/api/refusals'
import type { ApiResponse } from '@/api/request'
import { hasPaid, type AnyOrder, type OrderKind } from '@/commerce/orders/orderKind'
import { useBusy } from '@/composables/useBusy'
import { emitAppEvent } from '@/platform/events'
import { toast } from '@/platform/messages'
import { replacePage, usePage } from '@/platform/page'
import { collection } from '@/utils/codes'
import type { PaymentData, PayType } from '@/utils/payment'
import { readMoment } from '@/utils/serverTime'
import { payFor, type Fate } from './payFor'

interface Checkout<Order extends AnyOrder> {
  /** Gets the provider; nothing where the seller collects the money. */
  create: (payType: PayType | null) => Promise<ApiResponse<PaymentData>>
  isOnline: () => boolean
  /** What the page can mend by itself before the next try. */
  refused?: (reason: string) => unknown
  /** Tells the server that a payment did not go through. */
  report: (tradeNo: string) => Promise<unknown>
  /** The page's place is taken by the one where the orders wait, paid or not. */
  kind: Pick<OrderKind<Order, never, never>, 'bought' | 'states' | 'pay'>
  /** Those of the reader's orders, newest first, that were made here. */
  made: (latest: readonly Order[], payment: PaymentData) => readonly Order[]
  /** Goods that are sold out may be back for the next try from the same page. */
  mayReturn?: boolean
}

const timeOf = ({ createTime }: AnyOrder) => readMoment(createTime)?.getTime() ?? 0

/**
 * Makes orders and pays them. Never twice from one page: without an answer the orders may exist, and are looked for where
 * they would be.
 */
export function useCheckout<Order extends AnyOrder>(checkout: Checkout<Order>) {
  const { create, isOnline, refused, report, kind, made, mayReturn = false } = checkout
  const { isOnTop } = usePage()
  const { busy, run } = useBusy()
  const provider = ref<PayType>(1)
  const isSoldOut = ref(false)

  /** Whoever has gone back meanwhile is left in peace: the orders wait for payment. */
  const leave = async () => void (isOnTop() && (await replacePage(kind.bought.page)))

  async function look(payment: PaymentData): Promise<Fate> {
    const answer = await quietly(() => kind.bought.select({ page: 1, size: 20, status: null })).catch(() => undefined)
    const latest = [...(answer?.data ?? [])].sort((a, b) => timeOf(b) - timeOf(a))
    // The others wait for their sellers to see the money.
    const orders = made(latest, payment).filter(({ paymentType }) => paymentType === collection.platform)
    if (orders.some(({ status }) => kind.states[status]!.isOver)) return 'over'
    return orders.length && orders.every((one) => hasPaid(kind, one)) ? 'paid' : 'due'
  }

  async function order() {
    const by = isOnline() ? provider.value : null
    const answer = await create(by).catch((reason) => {
      toastTimeout(reason, '订单提交超时，请到全部订单查看')
      if (mayBeDone(reason)) return void leave()
      if (isOutage(reason)) return
      isSoldOut.value = !mayReturn && isAboutStock(reasonText(reason))
      refused?.(reasonText(reason))
    })
    // Bought or refused: the shop has other stocks and prices than it shows.
    emitAppEvent('cart-outdated')
    if (!answer) return
    if (!isOnTop()) return toast('订单已提交，请到全部订单查看')
    if (by === null) return leave()
    const payment = answer.data
    await payFor({ payment, provider: by, isHere: isOnTop, report, look: () => look(payment) })
    await leave()
  }

  function submit() {
    if (isSoldOut.value) return
    if (busy.value) return toast('支付中,请勿重复提交')
    void run(order)
  }

  return { provider, busy, isSoldOut, submit }
}
