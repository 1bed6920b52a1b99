import { quietly } from '@/api/quietly'
import type { ApiResponse } from '@/api/request'
import { useAskedAction } from '@/composables/useAskedAction'
import { rowsMoved } from '@/composables/useBusy'
import { openPage, type PagePath } from '@/platform/page'
import type { Id } from '@/utils/sameId'
import type { OrderStep } from './orderStep'
import { useOrderTabs } from './useOrderTabs'

/** What differs between the kinds of shops. */
export interface ShopOrderSettings<Order extends { id: Id; status: number }, Name extends string> {
  /** The tabs by their titles; null shows all orders. */
  titles: Record<string, number | null>
  shows?: Parameters<typeof useOrderTabs<Order>>[0]['shows']
  select: Parameters<typeof useOrderTabs<Order>>[0]['select']
  readOne: (id: Id) => Promise<ApiResponse<Order | null>>
  /** The page of one order, and what it has to know of its reader. */
  page: PagePath
  viewer?: () => object | undefined
  steps: Record<Name, (order: Order) => OrderStep>
  /** Where an order stands after a step; "gone": in no list. The others leave it where it is. */
  after: Partial<Record<NoInfer<Name>, number | 'gone'>>
}

/** Somebody's orders in tabs, with what can be done to each at once. */
export function useShopOrders<Order extends { id: Id; status: number }, Name extends string>({
  titles,
  shows,
  select,
  readOne,
  page,
  viewer,
  steps,
  after,
}: ShopOrderSettings<Order, Name>) {
  const orders = useOrderTabs<Order>({
    tabs: Object.entries(titles).map(([title, status]) => ({ title, status })),
    shows,
    select,
  })

  const readQuietly = async (id: Id) => (await quietly(() => readOne(id)).catch(() => undefined))?.data
  /** The page of an order tells when it has changed there. */
  async function readAgain(id: Id) {
    const order = await readQuietly(id)
    if (order) orders.change(id, order)
  }
  /** After a seller's step: more may have changed with it, and some orders move on by themselves. */
  async function follow(id: Id, part: Partial<Order>) {
    orders.patch(id, part)
    const order = await readQuietly(id)
    if (order) orders.patch(id, order)
  }
  function seen({ id, status }: Pick<Order, 'id' | 'status'>) {
    const known = orders.tab.value.list.find(id)
    if (known && known.status !== status) void readAgain(id)
  }
  const openOrder = ({ id }: Order) =>
    openPage(page, { id, ...viewer?.() }, { events: { update: readAgain, remove: orders.remove, seen } })

  // An order may have moved beneath the finger.
  const { act } = useAskedAction(rowsMoved)
  const take = (name: Name, order: Order, then?: () => unknown) =>
    act({
      ...steps[name](order),
      deed: `${name} ${order.id}`,
      always: true,
      async then() {
        const status = after[name]
        if (status === 'gone') orders.remove(order.id)
        else if (status !== undefined) orders.change(order.id, { status } as Partial<Order>)
        await then?.()
      },
      // Refused, it is no longer what the list says.
      failed: () => readAgain(order.id),
    })

  return { ...orders, openOrder, readAgain, follow, take }
}
