import { quietly } from '@/api/quietly'
import { useAskedAction } from '@/composables/useAskedAction'
import { rowsMoved } from '@/composables/useBusy'
import { openPage } from '@/platform/page'
import type { Id } from '@/utils/sameId'
import { asShown } from './asShown'
import { buttonsFor, type OrderButton } from './buttonsFor'
import type { AnyOrder, OrderCall, OrderKind, OrderView, Payment } from './orderKind'
import { useOrderTabs } from './useOrderTabs'

type Tabs<Order extends AnyOrder> = Parameters<typeof useOrderTabs<Order>>[0]

interface ShopOrders<Order extends AnyOrder, Way extends string, Button extends string> extends Partial<
  Pick<Tabs<Order>, 'shows' | 'select'>
> {
  /** The tabs by their titles; null shows all orders. */
  titles: Record<string, number | null>
  /** What the page of an order has to know of its reader. */
  reader?: () => object
  /** A buyer's when missing. */
  view?: () => OrderView<Button>
  /** What the list does itself, by the words on its buttons. */
  ways?: Partial<Record<Way, (order: Order) => unknown>>
  /** Something was done to an order: the shop's figures beside the list have changed. */
  changed?: () => unknown
  /** Hears of every order that is another one by now, or gone: for a list over another one with the same orders. */
  tell?: (event: 'update' | 'remove', id: Id) => unknown
}

/** Orders in tabs, with what can be done to each at once. Without `select` they are the reader's own. */
export function useShopOrders<Order extends AnyOrder, Step extends string, Way extends string>(
  kind: OrderKind<Order, Step, Way>,
  {
    titles,
    shows,
    select = kind.bought.select,
    reader,
    view = () => ({ side: 'buyer' }),
    ways = {},
    changed,
    tell,
  }: ShopOrders<Order, Way, Step | Way | Payment>,
) {
  const orders = useOrderTabs<Order>({
    tabs: Object.entries(titles).map(([title, status]) => ({ title, status })),
    shows,
    select,
  })

  const readQuietly = async (id: Id) => (await quietly(() => kind.read(id)).catch(() => undefined))?.data
  function change(id: Id, part: Partial<Order>) {
    orders.change(id, part)
    tell?.('update', id)
  }
  /** The page of an order tells when it has changed there. */
  async function readAgain(id: Id) {
    const order = await readQuietly(id)
    if (order) change(id, order)
  }
  function remove(id: Id) {
    orders.remove(id)
    tell?.('remove', id)
  }
  /** After a seller's step: more may have changed with it, and some orders move on by themselves. Refused, it stays. */
  async function follow(id: Id, part: Partial<Order> = {}) {
    orders.patch(id, part)
    tell?.('update', id)
    const order = await readQuietly(id)
    if (order) orders.patch(id, order)
    changed?.()
  }
  function seen(order: Order) {
    const known = orders.tab.value.list.find(order.id)
    if (known && (known.status !== order.status || kind.pay.due(known) !== kind.pay.due(order)))
      void readAgain(order.id)
  }
  /** What a page above says of the orders that show here, too. */
  const events = { update: readAgain, remove, seen }
  const openOrder = ({ id }: Order) => openPage(kind.page, { id, ...reader?.() }, { events })

  // An order may have moved beneath the finger.
  const { act } = useAskedAction(rowsMoved)
  const send = (name: string, { to, shows: says, onlyAsShown, call, ...asked }: OrderCall<Order>, shown: Order) => {
    const { id } = shown
    return act({
      ...asked,
      call: onlyAsShown ? () => asShown(kind, shown, call) : call,
      deed: `${name} ${id}`,
      always: true,
      then() {
        if (to === 'gone') remove(id)
        else if (to !== undefined) change(id, { status: to } as Partial<Order>)
        return says ? follow(id, says) : changed?.()
      },
      // Refused, it is no longer what the list says. A seller has to see how it stands.
      failed: () => (view().side === 'seller' ? follow(id) : readAgain(id)),
    })
  }

  const buttonsOf = (order: Order): OrderButton[] =>
    buttonsFor(kind, order, view(), false, {
      send,
      pay: () => openOrder(order),
      ways,
    })

  return { ...orders, events, openOrder, readAgain, follow, buttonsOf }
}
