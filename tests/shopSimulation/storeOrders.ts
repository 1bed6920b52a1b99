import { addresses } from '../../server/account/addresses'
import { coupons } from '../../server/commerce/coupons'
import { walletFlows } from '../../server/commerce/income'
import { payments } from '../../server/commerce/payments'
import type { Db } from '../../server/core'
import { storeGoods } from '../../server/store/goods'
import { isLive, paidOf, restOf, storeOrders, totalOf, type StoreOrderRow } from '../../server/store/orders'
import { storeNamed } from '../../server/store/stores'
import { storeTransfers } from '../../server/store/transfers'
import type { PersonalStoreOrder, PersonalStoreOrderDraft } from '@/api/personalStoreOrder'
import type { CartCard } from '@/api/shoppingCart'
import { collection, shopKind, storeOrderState, walletFlow } from '@/utils/codes'
import { toFen } from '@/utils/money'
import { settleTrade, type Trade } from './settleTrade'
import { broken, createStory, minute, receivers, watchStock } from './story'

const byCodes = 4

const buyerNames = ['林小满', '小鹿', '七七同学', '青柠汽水']

/**
 * Some weeks of a small store on a bad network: people buy, pay or give up, move, hand over; their seller changes the
 * freight, packs, cancels. Answers the first thing that nobody could explain to them.
 */
export async function playStoreOrders(seed: number, settle: () => Promise<unknown>) {
  const { db, clock, chance, lineOf: line, mostly, play } = createStory(seed, settle)
  const store = storeNamed(db, chance.pick(['云朵杂货铺', '小熊仓库']))
  const isOnline = store.paymentType === collection.platform
  const goods = db(storeGoods).filter(({ shopId }) => shopId === store.id)
  const faultsOfStock = watchStock(goods)
  const buyers = receivers(db, buyerNames)
  const orders = () => db(storeOrders).filter(({ storeId }) => storeId === store.id)
  const orderIn = (...states: (keyof typeof storeOrderState)[]) =>
    mostly(orders(), ({ status }) => states.some((state) => storeOrderState[state] === status))
  const seller = () => line(store.ownerId)
  const pay = (userId: number, trade: Trade) =>
    settleTrade(chance, line(userId), trade, () =>
      line(userId)('personalStoreOrderPay/payFail', { tradeNo: trade.orderNo }),
    )
  function anyAddress(userId: number) {
    const own = db(addresses).filter((row) => row.userId === userId)
    return chance.pick(own.length ? own : db(addresses).all()).id
  }

  /** What somebody agreed to pay: the order may not ask for more. */
  const agreed = new Map<string, number>()

  const actions: ((userId: number) => Promise<unknown>)[] = [
    ...Array.from({ length: 3 }, () => async (userId: number) => {
      const call = line(userId)
      const [originId, originType] = [store.id, shopKind.store]
      const { id: goodsId } = chance.pick(goods)
      await call(`shoppingCart/add/${originId}/${originType}`, [{ goodsId, quantity: chance.between(1, 4) }])
      const cart = await call<CartCard[]>('shoppingCart/select', { originType, originId })
      const lines = cart.flatMap((card) => card.groupListDto.flatMap((batch) => batch.shoppingCartDto))
      const wanted = { originId, originType: 0, ids: lines.map(({ id }) => id) }
      const draft = await call<PersonalStoreOrderDraft>('personalStoreOrder/confirm', wanted)
      if (chance.happens(0.4)) {
        const addressId = anyAddress(userId)
        const freight = await call<number>('personalStoreOrder/resetPostageAmount', { ...draft, addressId })
        const totalAmount = draft.totalAmount - (draft.postageAmount ?? 0) + freight
        Object.assign(draft, { addressId, totalAmount, postageAmount: freight })
      }
      const coupon = chance.happens(0.5) && db(coupons).filter((row) => row.userId === userId && row.userType === 3)[0]
      if (coupon) draft.couponId = coupon.id
      agreed.set(draft.orderNo, toFen(draft.totalAmount))
      const create = () => call<Trade>('personalStoreOrder/createOrder', { ...draft, payType: 1 })
      await pay(userId, await create().catch(create))
    }),
    async () => {
      const { id, userId } = orderIn('unpaid', 'restDue')
      await pay(userId, await line(userId)<Trade>('personalStoreOrder/continuePay', { id, payType: 1 }))
    },
    async () => {
      const { id, userId } = orderIn('unpaid', 'paid', 'toShip')
      await line(chance.pick([userId, store.ownerId]))('personalStoreOrder/cancel', { id })
    },
    async () => {
      const { id, orderNo } = orderIn('unpaid', 'restDue')
      agreed.delete(orderNo)
      await seller()('personalStoreOrder/updatePostage', { id, postageAmount: chance.between(0, 30) })
    },
    async () => {
      const { id, userId, orderNo } = orderIn('unpaid')
      agreed.delete(orderNo)
      await line(userId)('personalStoreOrder/changeReceiveAddress', { id, addressId: anyAddress(userId) })
    },
    async () => {
      const ids = [orderIn('unpaid').id, orderIn('paid').id]
      await seller()('personalStoreOrder/batchUpdateOrderStatus', { ids, status: chance.pick([0, 2]) })
    },
    ...Array.from({ length: 2 }, () => async (userId: number) => {
      const { id, userId: holder } = orderIn('paid', 'toShip')
      const record = await line(holder)<number>(`personalStoreOrder/startTransferOrder/${id}`)
      await seller()(`personalStoreTransferRecord/audit/${id}/${chance.pick([1, 1, 1, 4])}`)
      if (chance.happens(0.1)) await line(holder)(`personalStoreTransferRecord/cancelTransferOrder/${record}`)
      const path = `personalStoreTransferRecord/receiveTransferOrder/${record}/${isOnline ? 1 : byCodes}`
      await pay(userId, await line(userId)<Trade>(path))
    }),
    ...Array.from({ length: 2 }, () => async () => {
      const order = await seller()<PersonalStoreOrder>(`personalStoreOrder/select/${orderIn('paid', 'toShip').id}`)
      const parcel = { deliveryType: 0, logisticsNo: 'BG1', logisticsCompany: 'BG' }
      await seller()('personalStoreOrder/delivery', { ...order, ...parcel })
    }),
    async () => {
      const { id, userId } = orderIn('shipped')
      await line(userId)('personalStoreOrder/confirmReceive', { id })
    },
    async () => clock.move(chance.pick([minute, 16 * minute, 31 * minute])),
  ]

  const soldIn = (goodsId: number) =>
    orders()
      .filter(isLive)
      .flatMap(({ lines }) => lines)
      .reduce((total, sold) => total + (sold.goodsId === goodsId ? sold.quantity : 0), 0)
  const faults = () => [
    ...faultsOfStock(),
    ...goods
      .filter(({ id, sold }) => sold !== soldIn(id))
      .map(({ id, name, sold }) => `${name}: ${sold} sold and ${soldIn(id)} ordered`),
    ...orders().flatMap((order) => faultsOf(db, order, agreed.get(order.orderNo))),
  ]

  return play(
    actions.map((act) => () => act(chance.pick(buyers).id)),
    faults,
  )
}

const { unpaid, restDue, toShip, shipped } = storeOrderState

function faultsOf(db: Db, order: StoreOrderRow, agreed = totalOf(order)) {
  const { id, status, userId, addressId } = order
  const isOnline = order.paymentType === collection.platform
  const income = db(walletFlows).filter(({ type, originId }) => type === walletFlow.income && originId === id)
  const transfers = db(storeTransfers).filter(({ orderId }) => orderId === id)
  const isFor = ({ kind, id: target }: { kind: string; id: number }) =>
    kind === 'storeOrder' ? target === id : kind === 'storeTransfer' && transfers.some((one) => one.id === target)
  const own = db(payments).filter(({ targets }) => targets.some(isFor))
  const arrived = own.filter((one) => one.status === 'paid' && one.userId === userId)
  // What was paid before the story begins, nobody has seen arrive.
  const isSample = id < 500_000
  const sent = status >= shipped && isLive(order)
  return broken(`order ${id} in state ${status}`, {
    'costs more than its buyer agreed to': totalOf(order) > agreed,
    'goes nowhere': !addressId,
    'goes to somebody else': !isSample && db(addresses).find(addressId)?.userId !== userId,
    'is to be sent and not paid': isOnline && isLive(order) && status >= toShip && restOf(order) > 0,
    'waits for money that has come': isOnline && (status === unpaid || status === restDue) && !restOf(order),
    'keeps more than has come':
      isOnline && !isSample && isLive(order) && paidOf(order) > arrived.reduce((sum, { amount }) => sum + amount, 0),
    'brought its seller money twice': income.length > 1,
    'is on its way and can be handed over': sent && transfers.some((one) => one.status < 2),
    'holds a coupon of nobody': isLive(order) && order.couponId && db(coupons).find(order.couponId)?.orderId !== id,
  })
}
