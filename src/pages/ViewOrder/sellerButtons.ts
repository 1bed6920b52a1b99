/*
 * Picks the button that fits an order's state, at most one. Steps go back to the caller through
 * "take", while stock pages and the notice open from here.
 */
import type { PlacedOrder } from '@/api/grouponOrder'
import type { OrderStepName } from '@/areas/groupBuy/orders/orderActions'
import type { OrderButton } from '@/commerce/orders/orderStep'
import { toast } from '@/platform/messages'
import { openPage } from '@/platform/page'
import { groupOrderState } from '@/utils/codes'

/** What a leader can do with one order of the list. */
export function sellerButtons(order: PlacedOrder, take: (step: OrderStepName) => unknown): OrderButton[] {
  const step = (text: OrderStepName, main = false) => ({ text, main, act: () => take(text) })
  const toStock = (text: string) => ({ text, main: true, act: () => openPage('/pages/sirdarHoarding/index') })
  // Number() lets a 1 sent as text count too. Once confirmed, the button only shows a notice and
  // takes no step.
  const close =
    Number(order.additional) === 1
      ? { text: '已确认不再加收尾款', act: () => toast('已确认不再加收尾款') }
      : step('确认不再加收尾款', true)
  const { unpaid, paid, restDue, restPaid, toDispatch, toShip, shipped, received } = groupOrderState
  // All buttons are built on each call, but nothing happens before one's "act" runs.
  const buttons: Record<number, OrderButton> = {
    ...{ [unpaid]: step('提醒支付', true), [restDue]: step('提醒支付', true), [paid]: close, [restPaid]: close },
    ...{ [toDispatch]: toStock('囤货管理'), [toShip]: toStock('去发货') },
    ...{ [shipped]: step('提醒收货'), [received]: step('提醒收货') },
  }
  // A status without an entry gives an empty list.
  return [buttons[order.status]].flatMap((button) => button ?? [])
}
