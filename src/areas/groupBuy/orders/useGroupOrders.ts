import { getOneGrouponOrder, type PlacedOrder } from '@/api/grouponOrder'
import { useOrderTabs } from '@/commerce/orders/useOrderTabs'
import { useAskedAction } from '@/composables/useAskedAction'
import { rowsMoved } from '@/composables/useBusy'
import { openPage } from '@/platform/page'
import { groupOrderState } from '@/utils/codes'
import type { Id } from '@/utils/sameId'
import { orderSteps, type OrderStepName } from './orderActions'
import type { OrderViewer } from './orderView'

export interface OrderButton {
  text: string
  main?: boolean
  act: () => unknown
}

interface Options {
  /** The tabs by their titles; null shows all orders. */
  titles: Record<string, number | null>
  select: Parameters<typeof useOrderTabs<PlacedOrder>>[0]['select']
  /** What the reader is to the group-buy, where the page of an order has to know. */
  viewer?: () => OrderViewer
}

/** Where an order stands after a step; the others leave it where it is. */
const after: Partial<Record<OrderStepName, number>> = {
  取消订单: groupOrderState.cancelled,
  确认收货: groupOrderState.done,
}

/** Orders of group-buys in tabs, with what can be done to each at once. */
export function useGroupOrders({ titles, select, viewer }: Options) {
  const orders = useOrderTabs<PlacedOrder>({
    tabs: Object.entries(titles).map(([title, status]) => ({ title, status })),
    select,
  })

  /** Lists bring the payments under another name. */
  async function readOne(id: Id) {
    const order = (await getOneGrouponOrder(id).catch(() => undefined))?.data
    return order && { ...order, payParams: order.grouponOrderPayDtos }
  }
  /** The page of an order tells when it has changed there. */
  async function readAgain(id: Id) {
    const order = await readOne(id)
    if (order) orders.change(id, order)
  }
  /** After a seller's step: its payments may have changed with it, and with nothing left to pay it moves on by itself. */
  async function follow(id: Id, part: Partial<PlacedOrder>) {
    orders.patch(id, part)
    const order = await readOne(id)
    if (order) orders.patch(id, order)
  }
  const openOrder = ({ id }: PlacedOrder) =>
    openPage(
      '/pages/OrderDetails/index',
      { id, ...viewer?.() },
      { events: { update: readAgain, remove: orders.remove } },
    )

  // An order may have moved beneath the finger.
  const { act } = useAskedAction(rowsMoved)
  const take = (step: OrderStepName, order: PlacedOrder) =>
    act({
      ...orderSteps[step](order),
      async then() {
        if (step === '删除订单') orders.remove(order.id)
        if (after[step] !== undefined) orders.change(order.id, { status: after[step] })
        if (step === '确认不再加收尾款') await follow(order.id, { additional: 1 })
      },
    })

  /** What its buyer can do with an order. */
  function buyerButtons(order: PlacedOrder): OrderButton[] {
    const step = (text: OrderStepName, main = false) => ({ text, main, act: () => take(text, order) })
    const toPayment = (text: string) => ({ text, main: true, act: () => openOrder(order) })
    const toStock = { text: '去排发', main: true, act: () => openPage('/pages/MyHoarding/index') }
    const { unpaid, paid, timedOut, cancelled, restDue, restPaid, toDispatch, toShip, shipped, received, done } =
      groupOrderState
    const shown: Record<number, OrderButton[]> = {
      [unpaid]: [step('取消订单'), toPayment('继续支付')],
      [paid]: [step('提醒团长不再加收尾款')],
      [restPaid]: [step('提醒团长不再加收尾款')],
      [restDue]: [toPayment('支付')],
      [toDispatch]: [toStock],
      [toShip]: [step('提醒发货')],
      [shipped]: [step('确认收货', true)],
      [received]: [step('确认收货', true)],
      [timedOut]: [step('删除订单')],
      [cancelled]: [step('删除订单')],
      [done]: [step('删除订单')],
    }
    return shown[order.status] ?? []
  }

  return { ...orders, openOrder, follow, take, buyerButtons }
}
