import { payments } from '../../server/commerce/payments'
import { costOf } from '../../server/commerce/proposals'
import { categoriesOf } from '../../server/commerce/catalogue'
import { groupCatalogue } from '../../server/groupBuy/catalogue'
import { groupGoods } from '../../server/groupBuy/goods'
import { groupBuyNamed } from '../../server/groupBuy/groupBuys'
import {
  groupOrderLines,
  groupOrders,
  isLive,
  linesOf,
  nodesOf,
  settleOrders,
  type GroupOrderNode,
  type GroupOrderRow,
} from '../../server/groupBuy/orders'
import { boxedGroupBuy, cardGroupBuy } from '../../server/groupBuy/sampleBoxes'
import { holderOf } from '../../server/groupBuy/schedule/chart'
import { scheduleSlots, settleSchedule } from '../../server/groupBuy/schedule/slots'
import type { SortChartColumn } from '@/api/grouponSortChart'
import { groupOrderState, paymentKind, paymentState } from '@/utils/codes'
import { sumOf } from '@/utils/money'
import { orderGoods } from './buying'
import { settleTrade, type Trade } from './settleTrade'
import { createStory, minute, receivers } from './story'
import { faultsOfTakeOvers, takeOver } from './takeOver'

const buyerNames = ['林小满', '小鹿', '阿圆', '青柠汽水']

/**
 * A leader and a helper sort the sets of a box, divide it and take people off, from tables that are behind the times, while
 * members order, pay, rise and hand over. Answers the first place, piece or fen that somebody has lost.
 */
export async function playBoxes(seed: number, settle: () => Promise<unknown>) {
  const { db, clock, chance, lineOf, mostly, play } = createStory(seed, settle)
  const groupBuy = groupBuyNamed(db, chance.pick([boxedGroupBuy, boxedGroupBuy, cardGroupBuy]))
  const { id } = groupBuy
  const box = chance.pick(categoriesOf(db, groupCatalogue, id).slice(0, 2))
  const goods = db(groupGoods).filter(({ shopId, categoryId }) => shopId === id && categoryId === box.id)
  // Half now and half later: each division may break two sums at half a fen.
  if (chance.happens(0.5)) Object.assign(groupBuy, { payType: 1, payPercent: 50 })
  for (const one of goods) one.price = chance.between(1, 9999)
  const buyers = receivers(db, buyerNames)
  const helpers = receivers(db, ['小明明'])
  const manager = () => lineOf(chance.pick([groupBuy.ownerId, ...helpers.map((one) => one.id)]))
  const provider = lineOf(buyers[0]!.id)

  const orders = () => db(groupOrders).filter(({ grouponId }) => grouponId === id)
  const orderIn = (...states: (keyof typeof groupOrderState)[]) =>
    mostly(orders(), ({ status }) => states.some((state) => groupOrderState[state] === status))
  const slots = () => db(scheduleSlots).filter(({ goodsId }) => goods.some((one) => one.id === goodsId))
  const read = () => manager()<SortChartColumn[]>(`grouponSortChart/select/${id}/${box.id}`)
  const pay = (trade: Trade) =>
    settleTrade(chance, provider, trade, () => provider('grouponOrderPay/handlerPayError', { tradeNo: trade.orderNo }))

  const actions = [
    ...Array.from({ length: 3 }, () => async () => {
      const call = lineOf(chance.pick(buyers).id)
      await pay(await orderGoods(call, id, chance.pick(goods).id, chance.between(1, 3)))
    }),
    async () => {
      const order = orderIn('unpaid', 'restDue')
      const node = chance.pick(nodesOf(db, order.id))
      await pay(await lineOf(order.userId)<Trade>('grouponOrderPay/pay', { id: node.id, payType: 1 }))
    },
    async () => {
      const order = orderIn('unpaid', 'paid')
      await lineOf(chance.pick([order.userId, groupBuy.ownerId]))(`grouponOrder/cancel/${order.id}`)
    },
    ...Array.from({ length: 3 }, () => async () => {
      const columns = await read()
      if (!columns.some((one) => one.chartDtos.length)) return
      const { chartDtos, ...column } = mostly(columns, (one) => one.chartDtos.length > 0)
      const sets = chartDtos.flatMap((slot, at) => (slot ? [{ slot, row: at + 1 }] : []))
      const [one, other] = [chance.pick(sets), chance.pick(sets)]
      if (one && other) [one.row, other.row] = [other.row, one.row]
      const sent = [{ ...column, chartDtos: sets.map(({ slot, row }) => ({ ...slot, index: row })) }]
      await manager()(`grouponSortChart/reorder/${id}`, sent)
    }),
    async () => {
      const slot = chance.pick(slots())
      if (!slot) return
      const { userId } = holderOf(db, slot).order
      await lineOf(chance.pick([userId, groupBuy.ownerId]))(`grouponSortChart/undoSort/${slot.id}`)
    },
    async () => {
      const body = { grouponId: id, typeId: box.id, serialNo: chance.between(2, 6) }
      const call = manager()
      await call('grouponSortChart/preSplit', body)
      if (chance.happens(0.3)) await call('grouponSortChart/chartSplit', body)
    },
    async () => {
      const slot = chance.pick(slots())
      if (!slot) return
      await lineOf(holderOf(db, slot).order.userId)('grouponSortChart/riseIndex', { id: slot.id })
    },
    async () => {
      const slot = chance.pick(slots())
      if (!slot) return
      const { order } = holderOf(db, slot)
      const wanted = { orderId: order.id, chartId: slot.id, transferType: chance.pick([1, 2]) }
      const record = await lineOf(order.userId)<number>('grouponSortChart/transOrder', wanted)
      await takeOver({ db, chance, lineOf }, chance.pick(buyers).id, { order, record, payType: 1 })
    },
    async () => clock.move(chance.pick([minute, 16 * minute, 31 * minute])),
  ]

  /** What the orders hold or gave back, less what has come. Who takes an order over pays its former holder. */
  function opening() {
    const isBooked = (order: GroupOrderRow) => (node: GroupOrderNode) =>
      node.status === paymentState.paid && (isLive(order) || node.type === paymentKind.refund)
    const booked = orders().flatMap((order) => nodesOf(db, order.id).filter(isBooked(order)))
    const come = db(payments).filter(({ status, targets }) => status === 'paid' && targets[0]!.kind === 'groupNode')
    return sumOf(booked, ({ amount, discount }) => amount - discount) - sumOf(come, ({ amount }) => amount)
  }
  settleOrders({ db, clock })
  const before = opening()

  const forGoods: number[] = [paymentKind.full, paymentKind.deposit, paymentKind.rest]
  function faultsOfSums(order: GroupOrderRow) {
    const asked = sumOf(
      nodesOf(db, order.id).filter(({ type }) => forGoods.includes(type)),
      ({ amount }) => amount,
    )
    const cost = costOf(linesOf(db, order.id))
    return asked === cost ? [] : [`order ${order.id} asks for ${asked}, and its goods cost ${cost}`]
  }

  function faults() {
    settleOrders({ db, clock })
    settleSchedule(db, id)
    const live = new Set(
      orders()
        .filter(isLive)
        .map((order) => order.id),
    )
    const lost = goods.flatMap((one) => {
      const lines = db(groupOrderLines).filter(({ goodsId, orderId }) => goodsId === one.id && live.has(orderId))
      const held = slots().filter(({ goodsId }) => goodsId === one.id)
      const [ordered, rows] = [sumOf(lines, ({ quantity }) => quantity), held.map(({ row }) => row)]
      const isRight =
        held.length === ordered && new Set(rows).size === ordered && one.residue >= 0 && one.sold === ordered
      return isRight ? [] : [`${one.name}: ${ordered} ordered, ${one.sold} sold, rows ${rows}, ${one.residue} left`]
    })
    const drift = opening() - before
    return [
      ...lost,
      ...orders().flatMap(faultsOfSums),
      ...faultsOfTakeOvers(db),
      ...(drift ? [`${drift} fen came from nowhere`] : []),
    ]
  }

  return play(actions, faults)
}
