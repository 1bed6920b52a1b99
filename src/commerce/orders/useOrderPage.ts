import { computed, ref, watch } from 'vue'
import { isOutage, reasonText, toastTimeout } from '@/api/reasonText'
import { payFor } from '@/commerce/checkout/payFor'
import { useCodesSheet } from '@/commerce/checkout/useCodesSheet'
import { useCollectionCodes } from '@/commerce/checkout/useCollectionCodes'
import { useAskedAction } from '@/composables/useAskedAction'
import { rowsMoved, useBusy } from '@/composables/useBusy'
import { useSlowTap } from '@/composables/useSlowTap'
import { useSocketEvent } from '@/composables/useSocketEvent'
import { askWhile } from '@/hooks/askWhile'
import { toast } from '@/platform/messages'
import { usePage } from '@/platform/page'
import { collection } from '@/utils/codes'
import { yuanText } from '@/utils/money'
import { getPhoneType, type PayType } from '@/utils/payment'
import { asShown } from './asShown'
import { buttonsFor, type BarButton } from './buttonsFor'
import { hasPaid, type AnyOrder, type OrderCall, type OrderKind, type OrderView, type Payment } from './orderKind'
import { whomToAsk } from './refunds'
import type { useOrderRecord } from './useOrderRecord'
import { usePaymentWindow } from './usePaymentWindow'

interface PageSettings<Way extends string> {
  /** What the page does itself, by the words on its buttons. */
  ways: Record<Way, () => unknown>
  /** Where the page goes once the user has paid or thought better of it; it stays when missing. */
  paid?: () => unknown
  /** The server's words against a payment: its coupon may be spent. */
  refused?: (reason: string) => unknown
  /** Something of the order is still being changed: nothing is paid by what shows. */
  isWaiting?: () => boolean
}

/** What can be done to an order on its page: its buttons, and the way its money goes. */
export function useOrderPage<Order extends AnyOrder, Step extends string, Way extends string>(
  kind: OrderKind<Order, Step, Way>,
  record: Pick<ReturnType<typeof useOrderRecord<Order>>, 'reload' | 'change' | 'follow' | 'leave'> & {
    order: { readonly value: Order | null | undefined }
  },
  view: () => OrderView<Step | Way | Payment>,
  { ways, paid, refused, isWaiting = () => false }: PageSettings<Way>,
) {
  const { order, reload, change, follow, leave } = record
  const { isOnTop } = usePage()
  const side = () => view().side

  const isOnline = computed(() => order.value?.paymentType === collection.platform)
  const dueOf = (one: Order | null | undefined) => (one ? kind.pay.due(one) : undefined)
  const due = computed(() => dueOf(order.value))
  const provider = ref<PayType>(1)

  const { hasWindow, isOver, text } = usePaymentWindow(
    () => Boolean(order.value) && isOnline.value && kind.pay.window(order.value!),
    () => {
      change({ status: kind.pay.timedOut } as Partial<Order>)
      // The phone's clock may be wrong; the server's is not.
      return follow()
    },
  )
  /** Until an unpaid online order closes. */
  const timeLeft = computed(() => (hasWindow.value && !isOver.value ? text.value : undefined))

  const { groups: codes, load: loadCodes } = useCollectionCodes(kind.codes)
  const codesSheet = useCodesSheet({
    status: () => order.value?.status,
    due: () => due.value,
    follow,
    ended: (isSameStatus) => whyNothingDue(order.value!, isSameStatus),
  })
  const paysByCode = () => Boolean(order.value) && !isOnline.value && side() === 'buyer'
  watch(paysByCode, (paysThere) => paysThere && void loadCodes(order.value!), { immediate: true })
  // Its seller confirms the payment while its buyer waits for that. The sheet follows by itself.
  useSocketEvent('system_message', () => {
    if (isOnTop() && paysByCode() && due.value !== undefined && !codesSheet.isOpen.value) void underWay.then(follow)
  })

  function whyNothingDue(now: Order, isSameStatus: boolean) {
    const { label, isOver: isClosed } = kind.states[now.status]!
    if (isSameStatus && !isClosed && kind.pay.early) return kind.pay.early
    return [`订单${label}`, whomToAsk(kind, now)].filter(Boolean).join('，')
  }

  const { act } = useAskedAction(rowsMoved)
  /** Steps whose end a payment waits for: it would pay what they are about to change. */
  let underWay: Promise<unknown> = Promise.resolve()
  function send(deed: string, { to, shows, onlyAsShown, call, ...asked }: OrderCall<Order>, shown: Order) {
    const sent = act({
      ...asked,
      call: onlyAsShown ? () => asShown(kind, shown, call) : call,
      deed,
      // Who has gone back finds the list as it is now.
      always: true,
      then() {
        if (to === 'gone') return leave()
        // Shown at once; the rest follows with the record.
        change({ ...(to !== undefined && { status: to }), ...shows } as Partial<Order>)
        return follow()
      },
      // Refused, it is no longer what the page says.
      failed: follow,
    })
    underWay = Promise.all([underWay, sent])
    return sent
  }

  /** Somebody may have changed the order since: nothing is paid but what the page shows. */
  async function dueAsShown(shown = order.value!) {
    await underWay
    const read = reload()
    // Whoever reads it again meanwhile would take the answer away from this tap.
    underWay = Promise.all([underWay, read])
    if (!(await read) || !order.value) return
    const now = order.value
    if (dueOf(now) === undefined) toast(whyNothingDue(now, now.status === shown.status))
    else if (now.status !== shown.status || dueOf(now) !== dueOf(shown)) toast('订单金额已变动，请确认后支付')
    else return now
  }

  const { run } = useBusy()
  const pay = () =>
    run(async () => {
      if (isWaiting()) return
      let one = await dueAsShown()
      // Whoever has paid may have forgotten it. Its seller may look at the proof while the question stands there.
      if (one?.hasNewProof) {
        const text = `已上传付款凭证，请等待${kind.seller}核对，仍要付款吗？`
        one = (await askWhile(isOnTop, { text })).confirm ? await dueAsShown(one) : undefined
      }
      if (!one) return
      if (!isOnline.value) return void ((await loadCodes(one)) && (codesSheet.isOpen.value = true))

      const payType = provider.value
      const answer = await kind.pay.ask(one, { phoneType: getPhoneType(), payType }).catch((reason) => {
        toastTimeout(reason)
        // After a broken line the next try costs what this one would have.
        if (isOutage(reason)) return
        refused?.(reasonText(reason))
        // The coupon may be spent or the order closed: the page shows what holds.
        return follow()
      })
      if (!answer) return
      const before = kind.pay.made?.(one)
      const isPaid = await payFor({
        payment: answer.data,
        provider: payType,
        isHere: isOnTop,
        isWanted: () => dueOf(order.value) !== undefined,
        report: (tradeNo) => kind.pay.report(one, tradeNo),
        async look() {
          await follow()
          if (!order.value) return 'due'
          if (kind.states[order.value.status]!.isOver) return 'over'
          return hasPaid(kind, order.value, before) ? 'paid' : 'due'
        },
      })
      if (!isPaid) await follow()
      if (isOnTop()) await paid?.()
    })

  const { slow, take: press } = useSlowTap()
  const buttons = computed((): BarButton[] => {
    const one = order.value
    if (!one) return []
    const next = kind.pay.next?.(one)
    const note = [next !== undefined && `¥${yuanText(next)}`, timeLeft.value && `剩余${timeLeft.value}`]
      .filter(Boolean)
      .join(' ')
    return buttonsFor(kind, one, view(), true, { send, pay, ways }).map((button) => {
      const { text, act } = button
      const pays = act === pay
      return {
        ...button,
        ...(pays && { note }),
        busy: slow.value === text || (pays && isWaiting()),
        act: () => press(text, act),
      }
    })
  })

  return { isOnline, provider, due, isWaiting: computed(isWaiting), timeLeft, codes, codesSheet, buttons, press }
}

export type OrderPageState = ReturnType<typeof useOrderPage<AnyOrder, string, string>>
