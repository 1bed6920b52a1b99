import { coupons } from '../../server/commerce/coupons'
import { walletFlows } from '../../server/commerce/income'
import { payments, type PaymentTarget } from '../../server/commerce/payments'
import type { Db } from '../../server/core'
import { groupGoods } from '../../server/groupBuy/goods'
import { costOfDispatch, dispatches, dispatchOf, type DispatchRow } from '../../server/groupBuy/dispatches'
import { linesIn, orderOf } from '../../server/groupBuy/parcelGoods'
import { groupBuyNamed } from '../../server/groupBuy/groupBuys'
import { groupOrders, isLive, linesOf, nodesOf, type GroupOrderRow } from '../../server/groupBuy/orders'
import { groupTransfers } from '../../server/groupBuy/transfers'
import type { GrouponDeliveryOrder } from '@/api/grouponDeliveryOrder'
import {
  collection,
  couponKind,
  dispatchState,
  groupOrderState,
  paymentKind,
  paymentState,
  walletFlow,
} from '@/utils/codes'
import { orderGoods } from './buying'
import { settleTrade, type Trade } from './settleTrade'
import { broken, createStory, minute, receivers, watchStock } from './story'
import { takeOver, watchProofs } from './takeOver'

const noMoreCharges = 3
const byCodes = 4

const titles = ['月海立牌拼团', '月海画集预订', '月海挂件拼团']
const buyerNames = ['林小满', '小鹿', '阿圆', '青柠汽水']

/**
 * Some weeks of a leader and their members on a bad network: they order, pay or give up, cancel, hand over, ask for
 * parcels, ship and receive, all at once and in any order. Answers the first thing that nobody could explain to them.
 */
export async function playOrders(seed: number, settle: () => Promise<unknown>) {
  const { db, clock, chance, lineOf, mostly, play } = createStory(seed, settle)
  const proofs = watchProofs(db)
  const line = (userId: number) => lineOf(userId, proofs.follow)
  const groupBuy = groupBuyNamed(db, chance.pick(titles))
  const goods = db(groupGoods).filter(({ shopId }) => shopId === groupBuy.id)
  const faultsOfStock = watchStock(goods)
  const buyers = receivers(db, buyerNames)
  for (const { id: userId } of buyers) {
    const usable = { userId, type: couponKind.goods, userType: 0, limitAmount: 0, endTime: Infinity }
    for (const amount of [500, 1000]) db(coupons).add({ ...usable, amount })
  }
  const orders = () => db(groupOrders).filter(({ grouponId }) => grouponId === groupBuy.id)
  const parcels = () => db(dispatches).filter(({ ownerId }) => ownerId === groupBuy.ownerId)
  const formerOrders = new Set(orders().map(({ id }) => id))
  const formerParcels = new Set(parcels().map(({ id }) => id))
  const orderIn = (...states: (keyof typeof groupOrderState)[]) =>
    mostly(orders(), ({ status }) => states.some((state) => groupOrderState[state] === status))
  const parcelIn = (...states: (keyof typeof dispatchState)[]) =>
    mostly(parcels(), ({ status }) => states.some((state) => dispatchState[state] === status))
  const leader = () => line(groupBuy.ownerId)

  const provider = line(buyers[0]!.id)
  async function payPart(order: GroupOrderRow) {
    const call = line(order.userId)
    const node = chance.pick(nodesOf(db, order.id))
    const couponId = chance.pick([undefined, ...db(coupons).filter(({ userId }) => userId === order.userId)])?.id
    const trade = await call<Trade>('grouponOrderPay/pay', { id: node.id, couponId, payType: 1 })
    await settleTrade(chance, provider, trade, () =>
      call('grouponOrderPay/handlerPayError', { tradeNo: trade.orderNo }),
    )
  }

  const actions: ((userId: number) => Promise<unknown>)[] = [
    async (userId) => {
      const call = line(userId)
      const trade = await orderGoods(call, groupBuy.id, chance.pick(goods).id, chance.between(1, 3))
      await settleTrade(chance, provider, trade, () =>
        call('grouponOrderPay/handlerPayError', { tradeNo: trade.orderNo }),
      )
    },
    async () => payPart(orderIn('unpaid', 'restDue')),
    // A provider may take its time.
    async () => {
      const late = chance.pick(db(payments).all())
      if (late) await provider('dev/pay', { orderNo: late.orderNo, amount: late.amount / 100 })
    },
    async () => {
      const { id, userId } = orderIn('unpaid', 'paid')
      await line(chance.pick([userId, groupBuy.ownerId]))(`grouponOrder/cancel/${id}`)
    },
    async () => {
      const { id, userId } = orderIn('unpaid', 'restDue')
      await line(userId)('grouponOrder/uploadPaymentCertificatePic', { id, payCertificatePic: '["/app/files/a.webp"]' })
    },
    async () => leader()('grouponOrder/updateOrderStatus', { ids: [orderIn('unpaid', 'restDue').id], status: 1 }),
    async () => {
      const body = { addType: 0, amount: chance.between(1, 9), orderIds: [orderIn('paid', 'restPaid').id] }
      await leader()('groupon/additionallyCharge', body)
    },
    ...Array.from({ length: 3 }, () => async () => {
      const body = { addType: noMoreCharges, orderIds: [orderIn('paid', 'restPaid').id] }
      await leader()('groupon/additionallyCharge', body)
    }),
    async (userId) => {
      const order = orderIn('paid', 'restDue', 'toDispatch')
      const giver = chance.pick([order.userId, groupBuy.ownerId])
      const record = await line(giver)<number>(`grouponOrder/startTransferOrder/${order.id}`)
      proofs.offer(order, record, giver)
      const payType = groupBuy.paymentType === collection.platform ? 1 : byCodes
      await takeOver({ db, chance, lineOf: line }, userId, { order, record, payType })
    },
    ...Array.from({ length: 4 }, () => async () => {
      const { userId } = orderIn('toDispatch')
      const call = line(userId)
      const kept = orders()
        .filter((order) => order.userId === userId && order.status === groupOrderState.toDispatch)
        .flatMap(({ id }) => linesOf(db, id))
      const wanted = kept.filter((one) => chance.happens(dispatchOf(db, one) ? 0.05 : 0.7))
      const deliveryIds = wanted.map(({ id }) => id)
      const draft = await call<GrouponDeliveryOrder>('grouponDeliveryOrder/confirm', { deliveryIds })
      const save = () => call<Trade>('grouponDeliveryOrder/add', draft)
      const trade = await save().catch(save)
      await settleTrade(chance, provider, trade, () =>
        call('grouponDeliveryOrder/handlePayError', { deliveryNo: trade.orderNo }),
      )
    }),
    async () => {
      const { id, userId } = parcelIn('unpaid')
      const call = line(userId)
      const draft = await call<GrouponDeliveryOrder>(`grouponDeliveryOrder/getForUser/${id}`)
      const trade = await call<Trade>('grouponDeliveryOrder/pay', draft)
      await settleTrade(chance, provider, trade, () =>
        call('grouponDeliveryOrder/handlePayError', { deliveryNo: trade.orderNo }),
      )
    },
    async () => {
      const { id, userId } = parcelIn('unpaid', 'toShip')
      await line(chance.pick([userId, groupBuy.ownerId]))(`grouponDeliveryOrder/cancel/${id}`)
    },
    ...Array.from({ length: 2 }, () => async () => {
      const body = { ...parcelIn('toShip'), logisticsNo: 'BG1', logisticsCompany: 'BG' }
      await leader()('grouponDeliveryOrder/updateLogisticsInfo', body)
    }),
    async () => {
      const { id, userId } = chance.pick([parcelIn('shipped'), orderIn('shipped')])
      await line(userId)(`grouponDeliveryOrder/confirmReceived/${id}`)
    },
    async () => clock.move(chance.pick([minute, 16 * minute, 31 * minute, 24 * 60 * minute])),
  ]

  const faults = () => [
    ...faultsOfStock(),
    ...proofs.faults,
    ...orders()
      .filter(({ id }) => !formerOrders.has(id))
      .flatMap((order) => faultsOfOrder(db, order)),
    ...parcels()
      .filter(({ id }) => !formerParcels.has(id))
      .flatMap((parcel) => faultsOfParcel(db, parcel)),
  ]

  return play(
    actions.map((act) => () => act(chance.pick(buyers).id)),
    faults,
  )
}

const sum = (amounts: number[]) => amounts.reduce((total, amount) => total + amount, 0)

/** What has arrived for one thing. */
const arrivedFor = (db: Db, kind: PaymentTarget['kind'], ids: number[]) =>
  db(payments).filter(
    ({ status, targets }) => status === 'paid' && targets.some((one) => one.kind === kind && ids.includes(one.id)),
  )

const open: number[] = [paymentState.later, paymentState.due]

/** What was paid is what the order says, none of it stays where the order is over, and goods are sent once all is paid. */
function faultsOfOrder(db: Db, order: GroupOrderRow) {
  const nodes = nodesOf(db, order.id)
  const isOwed = order.status >= groupOrderState.toDispatch && nodes.some(({ status }) => open.includes(status))
  if (isOwed) return [`order ${order.id} is in state ${order.status} and not paid`]
  if (order.paymentType !== collection.platform) return []
  const paid = nodes.filter(({ status }) => status === paymentState.paid)
  const refunds = paid.filter(({ type }) => type === paymentKind.refund)
  const kept = isLive(order) ? paid.filter((node) => !refunds.includes(node)) : []
  const due = sum(kept.map(({ amount, discount }) => amount - discount))
  const nodeIds = nodes.map(({ id }) => id)
  const transfers = db(groupTransfers).filter(({ orderId }) => orderId === order.id)
  const transferIds = transfers.map(({ id }) => id)
  const trades = [...arrivedFor(db, 'groupNode', nodeIds), ...arrivedFor(db, 'groupTransfer', transferIds)]
  const arrived = sum(trades.map(({ amount }) => amount))
  const wentBack = sum([...refunds.map(({ amount }) => amount), ...transfers.map(({ returned = 0 }) => returned)])
  if (arrived - wentBack === due) return []
  return [`order ${order.id} in state ${order.status}: ${arrived} came, ${wentBack} went back, ${due} is paid`]
}

function faultsOfParcel(db: Db, parcel: DispatchRow) {
  const { id, userId, status } = parcel
  if (status === dispatchState.cancelled) return []
  const lines = linesIn(db, parcel)
  const sums = arrivedFor(db, 'dispatch', [id]).map(({ amount }) => amount)
  const income = db(walletFlows).filter(({ type, originId }) => type === walletFlow.income && originId === id)
  return broken(`parcel ${id}`, {
    'is empty': !lines.length,
    'holds goods of somebody else': lines.some((line) => orderOf(db, line).userId !== userId),
    'is paid twice': sums.length > 1,
    'was paid with another sum': sums.some((amount) => amount !== costOfDispatch(parcel)),
    'brought its leader money twice': income.length > 1,
  })
}
