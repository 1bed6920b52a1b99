import { getOneGrouponOrder, type PlacedOrder } from '@/api/grouponOrder'
import type { OrderButton } from '@/commerce/orders/orderStep'
import type { OrderViewer } from '@/commerce/orders/orderView'
import { useShopOrders, type ShopOrderSettings } from '@/commerce/orders/useShopOrders'
import { openPage } from '@/platform/page'
import { groupOrderState } from '@/utils/codes'
import type { Id } from '@/utils/sameId'
import { orderSteps, type OrderStepName } from './orderActions'

type Settings = ShopOrderSettings<PlacedOrder, OrderStepName>

/** Lists bring the payments under another name. */
async function readOne(id: Id) {
  const answer = await getOneGrouponOrder(id)
  return { ...answer, data: answer.data && { ...answer.data, payParams: answer.data.grouponOrderPayDtos } }
}

/** Orders of group-buys in tabs, with what can be done to each at once. */
export function useGroupOrders(own: Pick<Settings, 'titles' | 'select'> & { viewer?: () => OrderViewer }) {
  const orders = useShopOrders({
    ...own,
    readOne,
    page: '/pages/OrderDetails/index',
    steps: orderSteps,
    after: { 取消订单: groupOrderState.cancelled, 确认收货: groupOrderState.done, 删除订单: 'gone' },
  })
  const take = (step: OrderStepName, order: PlacedOrder) =>
    orders.take(step, order, () => step === '确认不再加收尾款' && orders.follow(order.id, { additional: 1 }))

  /** What its buyer can do with an order. */
  function buyerButtons(order: PlacedOrder): OrderButton[] {
    const step = (text: OrderStepName, main = false) => ({ text, main, act: () => take(text, order) })
    const toPayment = (text: string) => ({ text, main: true, act: () => orders.openOrder(order) })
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

  return { ...orders, take, buyerButtons }
}
