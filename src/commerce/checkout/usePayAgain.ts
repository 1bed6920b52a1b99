import { isOutage, toastTimeout } from '@/api/reasonText'
import type { ApiResponse } from '@/api/request'
import { useBusy } from '@/composables/useBusy'
import { toast } from '@/platform/messages'
import { usePage } from '@/platform/page'
import type { PaymentData, PayType } from '@/utils/payment'
import { payOnline } from './payOnline'

interface LaterPayment {
  provider: PayType
  ask: () => Promise<ApiResponse<PaymentData>>
  /** Tells the server that it did not go through. */
  report: (tradeNo: string) => Promise<unknown>
}

interface PaidOrder {
  /** Reads it again. */
  follow: () => Promise<unknown>
  /** Its time ran out, or somebody cancelled it. */
  isClosed: () => boolean
  /** Goes where orders stand. */
  leave?: () => unknown
}

/** Pays what is due of an order that stands already, once. */
export function usePayAgain({ follow, isClosed, leave }: PaidOrder) {
  const { isOnTop } = usePage()
  const { busy, run } = useBusy()

  const pay = ({ provider, ask, report }: LaterPayment) =>
    run(async () => {
      let isLost = false
      const answer = await ask().catch((reason) => {
        isLost = isOutage(reason)
        toastTimeout(reason)
      })
      // Refused, the coupon may be spent or the order closed: the page shows what holds. After a broken line the next
      // try costs what this one would have.
      if (!answer) return isLost || follow()
      const { orderNo } = answer.data
      // Whoever has gone back meanwhile is not asked for money out of nowhere.
      const isPaid = isOnTop() && (await payOnline(answer.data, provider))
      if (!isPaid && orderNo) await report(orderNo).catch((reason) => console.warn('Not reported', reason))
      if (isOnTop()) toast(isPaid ? '支付成功' : '已取消支付')
      await follow()
      if (isPaid && isClosed()) toast('订单已关闭，款项将原路退回')
      if (isOnTop()) await leave?.()
    })

  return { busy, pay }
}
