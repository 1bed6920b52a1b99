import { Refusal, type Db } from '../core'
import type { Table } from '../core/table'
import type { Caller, Person } from '../world/people'
import { noRight } from './catalogue'

/** Who may do something with an order: `staff` is everybody with a role in its shop, `seller` whoever manages its orders. */
type OrderSide = 'buyer' | 'seller' | 'staff' | 'either' | 'reader'

interface OrderAccess<Order extends { id: number; userId: number }> {
  orders: Table<Order>
  /** Closes what has run out meanwhile. */
  settle: (caller: Caller) => void
  sells: (db: Db, order: Order, user: Person) => boolean
  helps: (db: Db, order: Order, user: Person) => boolean
  /** Whether it was theirs until they handed it over. */
  hasGivenAway?: (db: Db, order: Order, user: Person) => boolean
}

/** Finds orders of one kind of shop for those whom they concern. */
export function orderAccess<Order extends { id: number; userId: number }>(access: OrderAccess<Order>) {
  const { orders, settle, sells, helps, hasGivenAway } = access
  const buys = (_db: Db, { userId }: Order, { id }: Person) => userId === id
  const may: Record<OrderSide, typeof buys> = {
    buyer: buys,
    seller: sells,
    staff: helps,
    either: (...who) => buys(...who) || sells(...who),
    reader: (...who) => buys(...who) || helps(...who),
  }

  return function orderFor(caller: Caller, id: unknown, side: OrderSide) {
    const { db, user } = caller
    settle(caller)
    const order = db(orders).find(id)
    if (!order) throw new Refusal('订单不存在')
    if (!may[side](db, order, user)) throw new Refusal(hasGivenAway?.(db, order, user) ? '该订单已转给他人' : noRight)
    return order
  }
}
