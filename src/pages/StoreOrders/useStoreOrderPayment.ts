import { continuePayPersonalStoreOrder, type PersonalStoreOrder } from '@/api/personalStoreOrder'
import { payFailPersonalStoreOrderPay } from '@/api/personalStoreOrderPay'
import { dueNow } from '@/areas/store/orders/amounts'
import { listLabel } from '@/areas/store/orders/states'
import { usePayAgain } from '@/commerce/checkout/usePayAgain'
import { useBusy } from '@/composables/useBusy'
import { toast } from '@/platform/messages'
import { goBack } from '@/platform/page'
import { collection, storeOrderState } from '@/utils/codes'
import { getPhoneType, type PayType } from '@/utils/payment'

const { timedOut, cancelled } = storeOrderState

interface Payment {
  order: () => PersonalStoreOrder
  provider: () => PayType
  /** Answers whether the order came. */
  reload: () => Promise<boolean>
  follow: () => Promise<unknown>
  showCodes: (order: PersonalStoreOrder) => unknown
}

/** Pays what the page shows, and nothing else: the seller may have changed the freight since. */
export function useStoreOrderPayment({ order, provider, reload, follow, showCodes }: Payment) {
  const { busy, run } = useBusy()
  const { pay: payOnline } = usePayAgain({
    follow,
    isClosed: () => order().status === timedOut || order().status === cancelled,
    leave: () => goBack(),
  })

  const pay = () =>
    run(async () => {
      const shown = order()
      if (!shown.orderPays?.length || !(await reload())) return
      const now = order()
      const due = dueNow(now)
      // Paid or closed meanwhile: nobody is told to pay what is not due any more.
      if (due === undefined) return toast(`订单${listLabel(now.status)}`)
      if (now.status !== shown.status || due !== dueNow(shown)) return toast('订单金额已变动，请确认后支付')
      if (now.paymentType === collection.ownCodes) return showCodes(now)

      const { id } = now
      const payType = provider()
      await payOnline({
        provider: payType,
        ask: () => continuePayPersonalStoreOrder({ id, phoneType: getPhoneType(), payType }),
        report: (tradeNo) => payFailPersonalStoreOrderPay({ id, tradeNo }),
      })
    })

  return { busy, pay }
}
