import type { Id } from '@/utils/sameId'
import { toast } from '@/platform/messages'
import { storedList } from '@/utils/changeStored'
import type { AnyOrder, OrderKind } from './orderKind'
import { readOrders, type OrderPages } from './readOrders'

/** As far as it is needed to tell whether an order has moved on. */
export type Readable<Order extends AnyOrder> = Pick<OrderKind<Order, never, never>, 'read' | 'pay'>

const hasMoved = '订单已变动，请核对后再试'

/**
 * Orders that are no longer what their seller sees, as they are by now: null where there is none any more. A new proof
 * counts, too, unless the state that is `wanted` says just what it shows: that money has come.
 */
export async function movedOn<Order extends AnyOrder>(
  { read, pay }: Readable<Order>,
  shown: readonly Order[],
  { wanted, pages }: { wanted?: number; pages?: OrderPages<Order> } = {},
) {
  const proofsOf = ({ payCertificatePic }: Order) => storedList(payCertificatePic).join()
  // "待支付", which is 0 in all shops, says that nothing has come. So does whoever chooses once more the state in which an
  // order waits for money.
  const hasCome = (order: Order) => wanted && (wanted !== order.status || pay.due(order) === undefined)
  const isSame = (a: Order, b: Order) =>
    a.status === b.status && pay.due(a) === pay.due(b) && (hasCome(a) || proofsOf(a) === proofsOf(b))
  const ids = shown.map(({ id }) => id)
  const found = await readOrders(ids, read, pages)
  const moved = shown.flatMap((order): { id: Id; now: Order | null }[] => {
    const now = found.get(String(order.id)) ?? null
    return now && isSame(order, now) ? [] : [{ id: order.id, now }]
  })
  if (moved.length) toast(hasMoved)
  return moved
}

/**
 * A seller's step: what shows may be minutes old, and another seller or the buyer faster. Then it is rejected, for
 * whoever reads the order again after a failure. `wanted` is the state that the step sets by hand.
 */
export async function asShown<Order extends AnyOrder, Answer>(
  kind: Readable<Order>,
  order: Order,
  step: () => Promise<Answer>,
  wanted?: number,
) {
  if ((await movedOn(kind, [order], { wanted })).length) throw hasMoved
  return step()
}
