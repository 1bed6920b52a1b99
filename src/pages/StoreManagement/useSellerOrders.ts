import { selectPersonalStoreOrderById, type PersonalStoreOrder } from '@/api/personalStoreOrder'
import { storeOrders } from '@/areas/store/orders/kind'
import type { ButtonOf, OrderView } from '@/commerce/orders/orderKind'
import { useOrderMarks } from '@/commerce/orders/useOrderMarks'
import { useShopOrders } from '@/commerce/orders/useShopOrders'
import { toast } from '@/platform/messages'
import { openPage } from '@/platform/page'
import { storeOrderState } from '@/utils/codes'
import { sameId, type Id } from '@/utils/sameId'
import { mostMarks } from './batchModes'

interface Settings extends Pick<
  Parameters<typeof useShopOrders<PersonalStoreOrder, never, never>>[1],
  'titles' | 'select' | 'reader' | 'changed' | 'tell'
> {
  mayUse?: OrderView<ButtonOf<typeof storeOrders>>['mayUse']
  /** Sends a parcel from the list; the page of its order does it when missing. */
  shipsHere?: boolean
  writeMarks: (order: PersonalStoreOrder, markContent: string) => Promise<unknown>
}

/** Orders of a store as those who run it work them. */
export function useSellerOrders({ mayUse, shipsHere = true, writeMarks, ...own }: Settings) {
  const orders = useShopOrders(storeOrders, {
    ...own,
    view: () => ({ side: 'seller', mayUse }),
    ways: { 去发货: (order): unknown => (shipsHere ? ship(order) : orders.openOrder(order)) },
  })
  const { tab, patch, follow, readAgain } = orders

  const marks = useOrderMarks<PersonalStoreOrder>({
    most: mostMarks,
    read: async ({ id }) => (await selectPersonalStoreOrderById(id)).data?.markContent,
    write: writeMarks,
    saved({ id }, markContent) {
      patch(id, { markContent })
      own.tell?.('update', id)
    },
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

  return { ...orders, marks }
}
