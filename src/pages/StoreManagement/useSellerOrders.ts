import {
  remindConfirmPersonalStoreOrder,
  selectPersonalStoreOrderById,
  type PersonalStoreOrder,
} from '@/api/personalStoreOrder'
import { afterStep, sellerSteps, type StoreStepName } from '@/areas/store/orders/storeOrderSteps'
import type { OrderButton } from '@/commerce/orders/orderStep'
import { useOrderMarks } from '@/commerce/orders/useOrderMarks'
import { useShopOrders, type ShopOrderSettings } from '@/commerce/orders/useShopOrders'
import { toast } from '@/platform/messages'
import { openPage } from '@/platform/page'
import { storeOrderState } from '@/utils/codes'
import { sameId, type Id } from '@/utils/sameId'
import { mostMarks } from './batchModes'

type Settings = Pick<ShopOrderSettings<PersonalStoreOrder, StoreStepName>, 'titles' | 'select' | 'viewer'> & {
  writeMarks: (order: PersonalStoreOrder, markContent: string) => Promise<unknown>
}

const steps: typeof sellerSteps = {
  ...sellerSteps,
  // From a list the backend takes the id alone.
  提醒收货: (order) => ({ ...sellerSteps.提醒收货(order), call: () => remindConfirmPersonalStoreOrder(order.id) }),
}

/** Orders of a store as those who run it work them. */
export function useSellerOrders({ writeMarks, ...own }: Settings) {
  const orders = useShopOrders({
    ...own,
    readOne: selectPersonalStoreOrderById,
    page: '/pages/StoreOrders/index',
    steps,
    after: afterStep,
  })
  const { tab, take, patch, follow, readAgain } = orders

  const marks = useOrderMarks<PersonalStoreOrder>({
    most: mostMarks,
    read: async ({ id }) => (await selectPersonalStoreOrderById(id)).data?.markContent,
    write: writeMarks,
    saved: ({ id }, markContent) => patch(id, { markContent }),
  })

  /** The card keeps its place: who packs ten parcels goes on with the next one. */
  function showShipped({ orderId }: { orderId: Id }) {
    toast('发货成功')
    void follow(orderId, { status: storeOrderState.shipped })
  }
  function ship({ id }: PersonalStoreOrder) {
    const index = tab.value.list.rows.value.findIndex((row) => sameId(row.id, id))
    return openPage(
      '/pages/StoreOrders/Delivery',
      { id, index },
      { events: { deliverySuccess: showShipped, update: readAgain } },
    )
  }

  function buttonsOf(order: PersonalStoreOrder): OrderButton[] {
    const step = (text: StoreStepName, main = false) => ({ text, main, act: () => take(text, order) })
    const { unpaid, restDue, paid, toShip, shipped, received } = storeOrderState
    const whileDue = [step('取消订单'), step('提醒支付', true)]
    const toSend = [{ text: '去发货', main: true, act: () => ship(order) }]
    const onItsWay = [step('提醒收货')]
    const buttons: Record<number, OrderButton[]> = {
      ...{ [unpaid]: whileDue, [restDue]: whileDue, [paid]: toSend, [toShip]: toSend },
      ...{ [shipped]: onItsWay, [received]: onItsWay },
    }
    return buttons[order.status] ?? [step('删除订单')]
  }

  return { ...orders, marks, buttonsOf }
}
