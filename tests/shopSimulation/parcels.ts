import type { GrouponDeliveryOrder } from '@/api/grouponDeliveryOrder'
import type { StockByUser, StockedOrder } from '@/api/grouponPendingDelivery'
import {
  collection,
  dispatchPayment,
  dispatchState,
  groupOrderState,
  paymentKind,
  paymentState,
  walletFlow,
} from '@/utils/codes'
import { walletFlows } from '../../server/commerce/income'
import { dispatches, dispatchOf, goodsState, type DispatchRow } from '../../server/groupBuy/dispatches'
import { groupOrders, isLive, linesOf, nodesOf } from '../../server/groupBuy/orders'
import { personNamed } from '../../server/world/people'
import { createStory, second } from './story'

const { unpaid, toShip, shipped, received, cancelled, done } = dispatchState
/** Where a parcel may go from each state. */
const ways: Record<number, number[]> = {
  [unpaid]: [toShip, cancelled],
  [toShip]: [shipped, cancelled],
  [shipped]: [done],
  [received]: [done],
  [cancelled]: [],
  [done]: [],
}

/**
 * A day of parcels: members ask for their goods, pay, change their minds and confirm, while their leader ships, cancels
 * and merges, all of them twice when no answer comes. Answers what a person would complain about.
 */
export async function playParcels(seed: number, settle: () => Promise<unknown>) {
  const { db, chance, timeline, lineOf } = createStory(seed, settle)
  const members = ['林小满', '小鹿'].map((name) => personNamed(db, name))
  const leader = personNamed(db, '团长阿柚')
  const faults: string[] = []

  /** Goods and money in orders that count. Neither comes nor goes while parcels travel. */
  const holdings = () =>
    members.map(({ id }) => {
      const orders = db(groupOrders).filter((order) => order.userId === id && isLive(order))
      const lines = orders.flatMap((order) => linesOf(db, order.id))
      const nodes = orders.flatMap((order) => nodesOf(db, order.id))
      return {
        pieces: lines.reduce((sum, { quantity }) => sum + quantity, 0),
        paid: nodes.reduce((sum, { type, status, amount }) => sum + (status === paymentState.paid && type !== paymentKind.refund ? amount : 0), 0), // prettier-ignore
      }
    })
  const before = JSON.stringify(holdings())

  const known = new Map<DispatchRow, number>()
  function follow() {
    for (const row of db(dispatches).all()) {
      const last = known.get(row)
      if (last !== undefined && last !== row.status && !ways[last]!.includes(row.status))
        faults.push(`${row.deliveryNo} went from ${last} to ${row.status}`)
      known.set(row, row.status)
    }
  }
  follow()

  const buying = members.map(({ id }) => lineOf(id, follow))
  const selling = lineOf(leader.id, follow)
  const parcelOf = (status: number, ownerId = leader.id) =>
    chance.pick(db(dispatches).filter((row) => row.status === status && row.ownerId === ownerId))

  async function ask() {
    const line = chance.pick(buying)
    const kept = await line<StockedOrder[]>('grouponPendingDelivery/selectByDelivery', { page: 1, size: 99 })
    const items = chance.pick(kept).pendingDeliveryDto
    const draft = await line<GrouponDeliveryOrder>('grouponDeliveryOrder/confirm', {
      deliveryIds: items.slice(0, chance.between(1, items.length)).map(({ id }) => id),
    })
    const trade = await line<{ alipayPayParams: string | null }>('grouponDeliveryOrder/add', { ...draft, payType: 1 })
    if (trade.alipayPayParams) {
      await line('dev/pay', Object.fromEntries(new URLSearchParams(trade.alipayPayParams)))
    }
  }
  const buyerOf = ({ userId }: DispatchRow) => buying[members.findIndex(({ id }) => id === userId)] ?? selling
  async function cancel() {
    const parcel = parcelOf(chance.pick([unpaid, toShip, shipped]))
    await chance.pick([buyerOf(parcel), selling])(`grouponDeliveryOrder/cancel/${parcel.id}`)
  }
  async function ship() {
    const parcel = parcelOf(toShip)
    const form = { ...parcel, logisticsNo: `BG${chance.between(1, 99)}`, logisticsCompany: 'BG' }
    await selling('grouponDeliveryOrder/updateLogisticsInfo', form)
  }
  async function confirm() {
    const parcel = parcelOf(shipped)
    await buyerOf(parcel)(`grouponDeliveryOrder/confirmReceived/${parcel.id}`)
  }
  async function merge() {
    const stock = await selling<StockByUser[]>('grouponPendingDelivery/ownerSelectByUser', { page: 1, size: 99 })
    const orders = chance.pick(stock).deliveryOrderGroupDto
    await selling('grouponOrder/mergeOrder', { ids: [chance.pick(orders).orderId, chance.pick(orders).orderId] })
  }

  /** Whoever gets no answer tries once more. */
  const twice = (action: () => Promise<void>) => void action().catch(() => action().catch(() => undefined))
  for (let steps = chance.between(10, 50); steps > 0; steps--) {
    twice(chance.pick([ask, ask, ask, cancel, ship, ship, confirm, merge]))
    await settle()
    await timeline.runUntil(timeline.now() + chance.pick([5, 500, 3 * second, 20 * second]), settle)
  }
  await timeline.runUntil(timeline.now() + 120 * second, settle)

  if (JSON.stringify(holdings()) !== before) faults.push(`${before} became ${JSON.stringify(holdings())}`)
  const { toDispatch, received: receivedOrder } = groupOrderState
  const sent = db(groupOrders).filter((one) => isLive(one) && one.status >= toDispatch && one.status !== receivedOrder)
  for (const order of sent) {
    const state = goodsState(linesOf(db, order.id).map((line) => dispatchOf(db, line)))
    if (state !== order.status) faults.push(`order ${order.id} is in ${order.status}, its goods in ${state}`)
  }
  for (const { id, status, payStatus, paymentType, ownerId } of db(dispatches).all()) {
    if ([shipped, received, done].some((one) => one === status) && payStatus !== dispatchPayment.paid)
      faults.push(`parcel ${id} was sent unpaid`)
    const incomes = db(walletFlows).filter(({ type, originId }) => type === walletFlow.income && originId === id)
    const isNew = known.has(db(dispatches).find(id)!) && ownerId === leader.id && id > 1_000_000
    if (isNew && incomes.length !== (status === done && paymentType === collection.platform ? 1 : 0))
      faults.push(`parcel ${id} brought money ${incomes.length} times`)
  }
  return faults
}
