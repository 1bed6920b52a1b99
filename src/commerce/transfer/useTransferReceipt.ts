import { computed, ref, watch } from 'vue'
import { toastReason } from '@/api/reasonText'
import type { ApiResponse } from '@/api/request'
import { payOnline } from '@/commerce/checkout/payOnline'
import { useAskedAction } from '@/composables/useAskedAction'
import { useBusy } from '@/composables/useBusy'
import { useRecord } from '@/composables/useRecord'
import { confirmDialog, toast } from '@/platform/messages'
import { goBack, onPageShow, replacePage, switchTab, usePage, type PagePath } from '@/platform/page'
import { collection } from '@/utils/codes'
import type { PaymentData, PayType } from '@/utils/payment'
import type { Id } from '@/utils/sameId'

/** Where the seller collects by own codes. */
const noPayment = 4

interface Transfer<Offer> {
  id?: string
  read: (id: Id) => Promise<ApiResponse<Offer | null>>
  paymentType: (offer: Offer) => number
  withdraw: (id: Id) => Promise<ApiResponse>
  receive: (id: Id, payType: PayType | typeof noPayment) => Promise<ApiResponse<PaymentData>>
  /** Tells the server that the payment did not go through. */
  report: (id: Id, payment: PaymentData) => Promise<unknown>
  /** Where the order waits for whoever has taken it over. */
  ordersPage: PagePath
}

/** An order that somebody offers: accepted, it is the reader's. */
export function useTransferReceipt<Offer extends object>(transfer: Transfer<Offer>) {
  const { id, ordersPage } = transfer
  const { isOnTop, isLowest } = usePage()

  const leave = () => (isLowest() ? switchTab('/pages/group/index') : goBack())

  let missing = '订单ID不存在'
  const {
    data: offer,
    state,
    reason,
    reload,
  } = useRecord<Offer | null>(async () => {
    if (!id) return { code: 200, success: true, message: missing, data: null }
    const answer = await transfer.read(id)
    missing = answer.message || '订单不存在'
    return answer
  })
  watch(
    () => state.value === 'ready' && !offer.value,
    (isMissing) => {
      if (!isMissing || !isOnTop()) return
      toast(missing)
      void leave()
    },
  )

  const provider = ref<PayType>(1)
  const isOnline = computed(() => !!offer.value && Number(transfer.paymentType(offer.value)) === collection.platform)

  const { busy, run } = useBusy()
  const isConfirmed = ref(false)
  // The payment covers the page: its end is no return.
  onPageShow(({ returning }) => returning && !busy.value && void reload())

  const toOrders = async () => void (isOnTop() && (await replacePage(ordersPage)))

  const accept = () =>
    run(async () => {
      isConfirmed.value = false
      if (!(await confirmDialog('是否接收转单？', { title: '提示' }))) return
      isConfirmed.value = true
      const payType = isOnline.value ? provider.value : noPayment
      let payment
      try {
        payment = (await transfer.receive(id!, payType)).data
      } catch (error) {
        toastReason(error, '接受转单失败')
        return void reload()
      }
      if (payType === noPayment) {
        toast('接受转单成功')
        return toOrders()
      }
      const isPaid = isOnTop() && (await payOnline(payment, payType))
      if (!isPaid) transfer.report(id!, payment).catch((error) => console.warn('Not reported', error))
      if (isOnTop()) toast(isPaid ? '支付成功' : '已取消支付')
      await toOrders()
    })

  const { busy: isWithdrawing, act } = useAskedAction()
  const withdraw = () =>
    act({
      ...{ question: '是否取消转单？', call: () => transfer.withdraw(id!), done: '取消成功', then: leave },
      // Somebody may have taken it over already.
      failed: reload,
    })

  return {
    offer,
    state: computed(() => (offer.value ? 'ready' : state.value === 'failed' ? 'failed' : 'loading')),
    reason,
    reload,
    provider,
    isOnline,
    accept,
    isAccepting: computed(() => busy.value && isConfirmed.value),
    withdraw,
    isWithdrawing,
  }
}
