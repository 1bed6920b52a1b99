import { coupons } from '../../server/commerce/coupons'
import { walletFlows } from '../../server/commerce/income'
import { payments } from '../../server/commerce/payments'
import { stallGoods } from '../../server/stall/goods'
import { dueFor, isLive, ordersOf, stallOrders } from '../../server/stall/orders'
import { firstInLine } from '../../server/stall/queue'
import { stallNamed } from '../../server/stall/stalls'
import { isOrdering, stallTickets, ticketOf, ticketsOf } from '../../server/stall/tickets'
import { personNamed } from '../../server/world/people'
import type { BoothOrderPreview } from '@/api/boothOrder'
import type { CartCard } from '@/api/shoppingCart'
import { collection, queueState, shopKind, stallOrderState, stallPayment, walletFlow } from '@/utils/codes'
import { settleTrade, type Trade } from './settleTrade'
import { broken, createStory, minute, watchStock } from './story'

const hour = 60 * minute
const names = '林小满 青柠汽水 一颗豆 山茶花开了 阿圆'.split(' ')
const sellers: Record<string, string[]> = { 小熊掌柜的小摊: ['小熊掌柜', '阿树'], 林小满的抽屉: ['林小满', '阿澈'] }

const { unpaid, toVerify, timedOut, cancelled, verified, done, passed } = stallOrderState
/** Where an order may go from each state; between two looks it may have gone two steps. */
const ways: Record<number, number[]> = {
  [unpaid]: [toVerify, timedOut, cancelled],
  [toVerify]: [verified, passed, cancelled],
  [verified]: [done],
  [timedOut]: [],
  [cancelled]: [],
  [done]: [],
  [passed]: [],
}
const { waiting, ordered, paid } = queueState
/** What the ticket of an order says. */
const ticketStates: Record<number, number[]> = {
  [unpaid]: [ordered],
  [toVerify]: [paid],
  [verified]: [queueState.verified],
  [done]: [queueState.done],
  [passed]: [queueState.passed],
  [timedOut]: [queueState.timedOut],
  [cancelled]: [queueState.cancelled, queueState.passed],
}

/**
 * Some days at a convention: buyers scan, stand in line, order and pay or give up, while two helpers hand out, pass over
 * and cancel from lists that are behind the times. Answers what nobody could explain to them.
 */
export async function playStalls(seed: number, settle: () => Promise<unknown>) {
  const { db, clock, chance, lineOf, mostly, play } = createStory(seed, settle)
  const title = chance.pick(Object.keys(sellers))
  const stall = stallNamed(db, title)
  if (chance.happens(0.3)) stall.paymentType = collection.ownCodes
  const goods = db(stallGoods).filter(({ shopId, residue }) => shopId === stall.id && residue > 0)
  const faultsOfStock = watchStock(goods)
  const former = new Set(db(stallOrders).all())
  db(stallTickets)
  const faults: string[] = []

  const known = new Map<object, number>()
  function follow() {
    for (const order of ordersOf(db, stall.id)) {
      const last = known.get(order) ?? order.status
      if (last !== order.status && !ways[last]!.includes(order.status))
        faults.push(`order ${order.id} went from ${last} to ${order.status}`)
      const isByCodes = order.paymentType === collection.ownCodes
      if (isByCodes && last === unpaid && order.status === timedOut && clock.now() - order.time < 12 * hour)
        faults.push(`order ${order.id} is closed on the day on which it was made`)
      known.set(order, order.status)
      const ticket = ticketOf(db, order.id)
      // On its seller's codes an order outlives its turn.
      const isWaiting = isByCodes && order.status === unpaid && ticket?.status === queueState.timedOut
      if (ticket && !isWaiting && !ticketStates[order.status]!.includes(ticket.status))
        faults.push(`order ${order.id} is in ${order.status}, its ticket in ${ticket.status}`)
    }
  }
  follow()

  const lineOfBuyer = (userId: number) => lineOf(userId, follow)
  const anybodyOf = (people: string[]) => lineOfBuyer(personNamed(db, chance.pick(people)).id)
  const buyer = () => anybodyOf(names)
  const seller = () => anybodyOf(sellers[title]!)
  const orderIn = (wanted: number) => mostly(ordersOf(db, stall.id), ({ status }) => status === wanted)

  const pay = (call: ReturnType<typeof buyer>, trade: Trade) =>
    settleTrade(chance, call, trade, () => call('boothOrder/handlerPayError', { orderNo: trade.orderNo }))

  async function scan() {
    const code = await seller()<object>(`booth/getDynamicQrCode/${stall.id}`)
    await buyer()('booth/scanQrCode', { orderType: 'stall', ...code })
  }
  async function buy() {
    const holder = ticketsOf(db, stall.id).find(({ status }) => status === waiting)
    const userId = holder && chance.happens(0.8) ? holder.userId : personNamed(db, chance.pick(names)).id
    const call = lineOfBuyer(userId)
    const { id: goodsId } = chance.pick(goods)
    await call(`shoppingCart/add/${stall.id}/${shopKind.stall}`, [{ goodsId, quantity: chance.between(1, 4) }])
    const cart = await call<CartCard[]>('shoppingCart/select', { originType: shopKind.stall, originId: stall.id })
    const ids = cart.flatMap(({ groupListDto }) =>
      groupListDto.flatMap((one) => one.shoppingCartDto.map(({ id }) => id)),
    )
    const preview = await call<BoothOrderPreview>(`boothOrder/confirm/${stall.id}`, ids)
    const coupon = db(coupons).add({ userId, amount: 500, limitAmount: 0, type: 0, userType: 2, endTime: Infinity })
    const place = () => call<Trade>('boothOrder/buy', { ...preview, couponId: chance.happens(0.6) ? coupon.id : null }) // prettier-ignore
    await pay(call, await place().catch(place))
  }
  async function payLater() {
    const { id, userId, couponId, paymentType } = orderIn(unpaid)
    if (paymentType === collection.ownCodes) return seller()('boothOrder/updateOrderStatus', { ids: [id], status: 1 })
    const call = lineOfBuyer(userId)
    await pay(call, await call('boothOrder/pay', { id, couponId: chance.happens(0.5) ? couponId : null }))
  }
  const verify = () => seller()('boothOrder/verify', { code: orderIn(toVerify).code })
  async function receive() {
    const { id, userId } = orderIn(verified)
    await lineOfBuyer(userId)(`boothOrder/finish/${id}`)
  }
  async function cancel() {
    const { id, userId } = orderIn(chance.pick([unpaid, toVerify]))
    await chance.pick([seller(), lineOfBuyer(userId)])(`boothOrder/cancel/${id}`)
  }
  const passOrder = () => seller()(`boothOrder/passQueue/${orderIn(toVerify).id}`)
  async function leaveLine() {
    const tickets = ticketsOf(db, stall.id)
    if (!tickets.length) return
    const { id, userId } = chance.pick(tickets)
    const call = chance.pick([seller(), lineOfBuyer(userId)])
    await call(`boothQueue/${chance.pick(['cancel', 'passQueue'])}/${id}`)
  }
  const open = () => seller()(`booth/${chance.pick(['open', 'open', 'close'])}/${stall.id}`)
  const wait = async () => clock.move(chance.pick([minute, 6 * minute, 16 * minute, 31 * minute, 9 * hour]))

  const actions = [scan, buy, buy, buy, payLater, verify, verify, receive, cancel, passOrder, leaveLine, open, wait]

  const check = () => [...faults, ...faultsOfStock(), ...faultsOfMoney(), ...faultsOfLine()]

  /** What came for an order is what it cost, and stays exactly as long as the order does. */
  function faultsOfMoney() {
    return ordersOf(db, stall.id).flatMap((order) => {
      if (former.has(order) || order.paymentType === collection.ownCodes) return []
      const trades = db(payments).filter(({ orderNo }) => orderNo === order.orderNo)
      const kept = trades.filter(({ status }) => status === 'paid')
      const isPaid = isLive(order) && order.status !== unpaid
      const sum = kept.reduce((total, { amount }) => total + amount, 0)
      const spent = db(coupons).filter(({ orderId }) => orderId === order.id)
      const income = db(walletFlows).filter(({ type, originId }) => type === walletFlow.income && originId === order.id)
      return broken(`order ${order.id}`, {
        'has several trades': trades.length > 1,
        'is paid with another sum': sum !== (isPaid ? dueFor(order) : 0),
        'is not marked as it was paid': isPaid !== (order.payStatus === stallPayment.paid),
        'holds other coupons than it says': spent.length !== (isLive(order) && order.couponId ? 1 : 0),
        'brought its seller money at the wrong time': income.length !== (order.status === done ? 1 : 0),
      })
    })
  }

  /** Nobody stands in line twice, and no two hold one number. */
  function faultsOfLine() {
    const tickets = ticketsOf(db, stall.id)
    const inLine = tickets.filter(({ status }) =>
      [waiting, ordered, paid, queueState.verified].some((one) => one === status),
    )
    const first = firstInLine({ db, clock }, stall)
    const isLeftOver = first?.status === paid && clock.now() - db(stallOrders).find(first.orderId)!.time > 24 * hour
    return [
      ...(isLeftOver && tickets.some(isOrdering) ? ['who paid yesterday holds up the line'] : []),
      ...(new Set(inLine.map(({ userId }) => userId)).size < inLine.length ? ['somebody stands in line twice'] : []),
      ...(new Set(tickets.map(({ serialNo }) => serialNo)).size < tickets.length
        ? ['a number was given out twice']
        : []),
      ...(tickets.length && tickets.filter(({ status }) => status === ordered).length > 1 ? ['two have the turn'] : []),
    ]
  }

  return play(actions, check)
}
