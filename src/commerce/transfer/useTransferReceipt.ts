import { computed, ref, watch } from 'vue'
import { quietly } from '@/api/quietly'
import { toastReason } from '@/api/reasonText'
import type { ApiResponse } from '@/api/request'
import { payFor, type Fate } from '@/commerce/checkout/payFor'
import { useAskedAction } from '@/composables/useAskedAction'
import { useBusy } from '@/composables/useBusy'
import { useRecord } from '@/composables/useRecord'
import { confirmDialog, toast } from '@/platform/messages'
import { goBack, onPageShow, replacePage, switchTab, usePage, type PagePath } from '@/platform/page'
import { myId } from '@/stores/user'
import { collection } from '@/utils/codes'
import type { Fen } from '@/utils/money'
import type { PaymentData, PayType } from '@/utils/payment'
import { sameId, type Id } from '@/utils/sameId'

const accepted = '接受转单成功'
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
  /** What taking it over costs. */
  priceOf: (offer: Offer) => Fen
  /** Whose order it is by now. */
  ownerOf: (offer: Offer) => Id
  /** The reader offers it. */
  isOwn: (offer: Offer) => boolean
  /** There is something to decide. */
  isOpen: (offer: Offer) => boolean
  /** Where the order waits for whoever has taken it over. */
  ordersPage: PagePath
}

/** An order that somebody offers: accepted, it is the reader's. */
export function useTransferReceipt<Offer extends object>(transfer: Transfer<Offer>) {
  const { id, ownerOf, priceOf, ordersPage } = transfer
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
  const isOnline = computed(() => !!offer.value && transfer.paymentType(offer.value) === collection.platform)

  const { busy, run } = useBusy()
  const isConfirmed = ref(false)
  // The payment covers the page: its end is no return.
  onPageShow(({ returning }) => returning && !busy.value && void reload())

  const toOrders = async () => void (isOnTop() && (await replacePage(ordersPage)))

  /** What became of an offer since somebody began to pay for it. */
  async function look(before: Offer): Promise<Fate> {
    const now = (await quietly(() => transfer.read(id!)).catch(() => undefined))?.data
    if (!now) return 'due'
    if (sameId(ownerOf(now), myId())) return 'paid'
    // Somebody else was faster, or it costs another sum by now.
    const isSame = sameId(ownerOf(now), ownerOf(before)) && priceOf(now) === priceOf(before)
    return isSame && transfer.isOpen(now) ? 'due' : 'over'
  }

  /** It may cost more by now: nobody pays another sum than they have read. */
  async function offerAsShown() {
    const shown = offer.value!
    if (!(await reload()) || !offer.value) return
    if (priceOf(offer.value) === priceOf(shown)) return offer.value
    toast('转单金额已变动，请确认后支付')
  }

  const accept = () =>
    run(async () => {
      isConfirmed.value = false
      if (!(await confirmDialog('是否接收转单？'))) return
      isConfirmed.value = true
      const wanted = await offerAsShown()
      if (!wanted) return
      const payType = isOnline.value ? provider.value : noPayment
      let payment
      try {
        payment = (await transfer.receive(id!, payType)).data
      } catch (error) {
        toastReason(error, '接受转单失败')
        return void reload()
      }
      if (payType === noPayment) {
        toast(accepted)
        return toOrders()
      }
      await payFor({
        payment,
        provider: payType,
        isHere: isOnTop,
        report: () => transfer.report(id!, payment),
        look: () => look(wanted),
        free: accepted,
        over: '转单已失效，款项将原路退回',
      })
      await toOrders()
    })

  const { busy: isWithdrawing, act } = useAskedAction()
  const withdraw = () =>
    act({
      question: '是否取消转单？',
      call: () => transfer.withdraw(id!),
      done: '取消成功',
      then: leave,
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
    price: computed(() => (isOnline.value ? priceOf(offer.value!) : 0)),
    accept,
    isAccepting: computed(() => busy.value && isConfirmed.value),
    withdraw,
    isWithdrawing,
    isOpen: computed(() => Boolean(offer.value) && transfer.isOpen(offer.value!)),
    isOwn: computed(() => Boolean(offer.value) && transfer.isOwn(offer.value!)),
  }
}
