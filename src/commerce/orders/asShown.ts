import type { Id } from '@/utils/sameId'
import { toast } from '@/platform/messages'
import { storedList } from '@/utils/changeStored'
import { eachOf } from '@/utils/eachOf'
import type { AnyOrder, OrderKind } from './orderKind'

/** As far as it is needed to tell whether an order has moved on. */
export type Readable<Order extends AnyOrder> = Pick<OrderKind<Order, never, never>, 'read' | 'pay'>

const readsAtOnce = 6
const hasMoved = '订单已变动，请核对后再试'

/** Orders that are no longer what their seller sees, as they are by now: null where there is none any more. */
export async function movedOn<Order extends AnyOrder>({ read, pay }: Readable<Order>, shown: readonly Order[]) {
  const proofsOf = ({ payCertificatePic }: Order) => storedList(payCertificatePic).join()
  const isSame = (a: Order, b: Order) =>
    a.status === b.status && pay.due(a) === pay.due(b) && proofsOf(a) === proofsOf(b)
  const moved: { id: Id; now: Order | null }[] = []
  await eachOf([...shown], readsAtOnce, async (order) => {
    const { data: now } = await read(order.id)
    if (!now || !isSame(order, now)) moved.push({ id: order.id, now })
  })
  if (moved.length) toast(hasMoved)
  return moved
}

/**
 * Before a seller's step: what shows may be minutes old, and another seller or the buyer faster. Then it is rejected, for
 * whoever reads the order again after a failure.
 */
export async function asShown<Order extends AnyOrder>(kind: Readable<Order>, order: Order) {
  if ((await movedOn(kind, [order])).length) throw hasMoved
}
