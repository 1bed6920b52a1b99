import type { DispatchGroup } from '../../src/api/grouponDeliveryOrder'
import { collection, couponKind, dispatchPayment, dispatchState, groupOrderState } from '../../src/utils/codes'
import { toFen, type Fen } from '../../src/utils/money'
import { noRight, type SignedInCall } from '../commerce/catalogue'
import { couponFor, freeCoupons } from '../commerce/coupons'
import { freightFor, templateInForce } from '../commerce/freight'
import { tradeNumber } from '../commerce/payments'
import { sentTo, usualAddress } from '../commerce/receiver'
import { namedIds, Refusal, type Db, type Town } from '../core'
import type { Caller } from '../world/people'
import { dispatches, dispatchOf, type DispatchRow } from './dispatches'
import { dispatchFor, followOrders, goesTo } from './dispatching'
import { groupGoods } from './goods'
import { groupOrderLines, type GroupOrderLine } from './orders'
import { linesIn, orderOf } from './parcelGoods'
import { findGroupBuy } from './staff'
import { storageOf } from './stockpile'
import { tellOtherOfParcel, tellSenders } from './tell'
import { waitingTransfer, withdraw } from './transfers'

/** Goods of the caller that one leader keeps for them. */
function readLines({ db, user }: Caller, ids: unknown) {
  const lines = namedIds(ids).map((id) => db(groupOrderLines).find(id))
  if (!lines.length) throw new Refusal('请选择要排发的订单')
  const found = lines.flatMap((line) => line ?? [])
  const isOwn = found.length === lines.length && found.every((line) => orderOf(db, line).userId === user.id)
  if (!isOwn) throw new Refusal('囤货不存在')
  if (!found.every((line) => orderOf(db, line).status === groupOrderState.toDispatch))
    throw new Refusal('该商品暂时不能排发')
  const groupBuys = found.map((line) => findGroupBuy(db, orderOf(db, line).grouponId))
  const [{ ownerId } = { ownerId: 0 }] = groupBuys
  if (groupBuys.some((groupBuy) => groupBuy.ownerId !== ownerId)) throw new Refusal('一次只能排发同一团长的商品')
  const byCodes = found
    .map((line) => orderOf(db, line))
    .filter(({ paymentType }) => paymentType === collection.ownCodes)
  if (byCodes.length && byCodes.length < found.length) {
    const titles = new Set(byCodes.map(({ grouponId }) => `「${findGroupBuy(db, grouponId).title}」`))
    throw new Refusal(`${[...titles].join('')}由团长直接收款，请分开排发`)
  }
  return { lines: found, ownerId, paymentType: byCodes.length ? collection.ownCodes : collection.platform }
}

/** The pieces that freight is paid for. */
const piecesOf = (db: Db, lines: GroupOrderLine[]) =>
  lines
    .filter(({ goodsId }) => !db(groupGoods).find(goodsId)?.freeShip)
    .reduce((sum, { quantity }) => sum + quantity, 0)

/** What keeping these goods costs by now. */
export const countStorage = (town: Town, lines: GroupOrderLine[]) => ({
  storageFee: lines.reduce((sum, line) => sum + storageOf(town, line, orderOf(town.db, line)).fee, 0) as Fen,
  storedUntil: town.clock.now(),
})

/** Once a parcel is paid, it stays what it was then. */
export const storageFeeOf = (town: Town, dispatch: DispatchRow) =>
  dispatch.status === dispatchState.unpaid
    ? countStorage(town, linesIn(town.db, dispatch)).storageFee
    : dispatch.storageFee

export interface Draft extends Omit<DispatchRow, 'id' | 'deliveryNo' | 'time'> {
  lines: GroupOrderLine[]
}

/** What a parcel with these goods would be, for an address of the caller's. */
export function proposeDispatch(caller: Caller, ids: unknown, addressId?: unknown): Draft {
  const { db, user } = caller
  const { lines, ownerId, paymentType } = readLines(caller, ids)
  if (lines.some((line) => dispatchOf(db, line))) throw new Refusal('商品已经申请排发')
  const template = templateInForce(db, ownerId)
  const address = sentTo(db, user, addressId ?? usualAddress(db, user, template)?.id)
  return {
    lines,
    userId: user.id,
    ownerId,
    paymentType,
    ...address,
    status: dispatchState.unpaid,
    payStatus: dispatchPayment.due,
    discount: 0,
    vouchers: [],
    tracking: [],
    freight: address.provinceCode ? freightFor(template, address.provinceCode, piecesOf(db, lines)) : 0,
    ...countStorage(caller, lines),
  }
}

/** The freight for another address, which nothing is sent to yet. */
export function freightTo(caller: Caller, dispatch: DispatchRow | undefined, ids: unknown, addressId: unknown): Fen {
  const { db, user } = caller
  const lines = dispatch ? linesIn(db, dispatch) : readLines(caller, ids).lines
  const ownerId = findGroupBuy(db, orderOf(db, lines[0]!).grouponId).ownerId
  return freightFor(templateInForce(db, ownerId), sentTo(db, user, addressId).provinceCode, piecesOf(db, lines))
}

/** Where a parcel is to go from now on, and the freight for there; nothing where it goes there already. */
function newAddress(caller: Caller, dispatch: DispatchRow, body: Record<string, unknown>): Partial<DispatchRow> {
  const { addressId } = body
  if (!addressId) throw new Refusal('请选择收货地址')
  if (goesTo(dispatch, body)) return {}
  return {
    freight: freightTo(caller, dispatch, undefined, addressId),
    ...sentTo(caller.db, caller.user, addressId),
  }
}

/** Nobody pays another sum than they have seen. */
function checkSum(
  { totalAmount }: Record<string, unknown>,
  { freight, storageFee }: Pick<DispatchRow, 'freight' | 'storageFee'>,
) {
  if (toFen(Number(totalAmount)) !== freight + storageFee) throw new Refusal('费用已变动，请确认后支付')
}

const couponOff = (caller: Caller, { ownerId, freight }: Pick<DispatchRow, 'ownerId' | 'freight'>, id: unknown) =>
  couponFor(caller, caller.user, id, { sellerId: ownerId, userType: 1, due: freight, type: couponKind.freight })

function setCoupon(caller: Caller, dispatch: DispatchRow, id: unknown) {
  const wanted = dispatch.paymentType === collection.platform ? id : undefined
  if (String(dispatch.couponId ?? '') === String(wanted ?? '')) return
  const coupon = wanted ? couponOff(caller, dispatch, wanted) : undefined
  freeCoupons(caller.db, dispatch.id)
  if (coupon) coupon.orderId = dispatch.id
  Object.assign(dispatch, { couponId: coupon?.id, discount: coupon?.amount ?? 0 })
}

/** The parcel with exactly these goods, for whoever sends them again because the first answer got lost. */
function savedWith(db: Db, ids: unknown[]) {
  const saved = dispatchOf(db, db(groupOrderLines).find(ids[0]) ?? {})
  const lines = saved ? linesIn(db, saved).map(({ id }) => String(id)) : []
  return lines.length === ids.length && ids.every((id) => lines.includes(String(id))) ? saved : undefined
}

/** Saves a draft, or changes a parcel that is not paid yet. Goods that go with one already don't go with a second. */
export function saveDispatch(caller: SignedInCall, body: Record<string, unknown>, ids: unknown[]) {
  const { db } = caller
  const known = body.id ? dispatchFor(caller, body.id) : savedWith(db, ids)
  const dispatch = known ?? createDispatch(caller, body, ids)
  if (dispatch.userId !== caller.user.id) throw new Refusal(noRight)
  const byCodes = dispatch.paymentType === collection.ownCodes
  if (dispatch.status === dispatchState.cancelled) throw new Refusal('排发订单已取消')
  const isOpen = dispatch.status === dispatchState.unpaid || (byCodes && dispatch.status === dispatchState.toShip)
  if (!isOpen) throw new Refusal('排发订单已支付')
  // Only here: a payment under way is still for the sum with which it was opened.
  const storage = dispatch.status === dispatchState.unpaid ? countStorage(caller, linesIn(db, dispatch)) : {}
  const address = newAddress(caller, dispatch, body)
  const changed = { ...storage, ...address }
  checkSum(body, { ...dispatch, ...changed })
  Object.assign(dispatch, changed)
  setCoupon(caller, dispatch, body.couponId)
  // Nobody here sees what arrives on the leader's own codes: the parcel waits for the leader at once.
  if (byCodes && dispatch.status === dispatchState.unpaid) {
    dispatch.status = dispatchState.toShip
    tellSenders(caller, dispatch, '有新的排发订单，请核对付款后发货')
  }
  // The label may be written already. Online nothing is sent before it is paid, and then its address stays.
  else if (byCodes && address.addressId) tellOtherOfParcel(caller, dispatch, '的收货地址已变更，请按新地址发货')
  followOrders(caller, dispatch)
  return dispatch
}

/** The goods that a page shows on its draft. */
export const shownGoods = ({ groupDtoList }: Record<string, unknown>) =>
  (Array.isArray(groupDtoList) ? (groupDtoList as DispatchGroup[]) : []).flatMap(
    (group) => group?.pendingDeliveryDto ?? [],
  )

function createDispatch(caller: Caller, body: Record<string, unknown>, ids: unknown[]) {
  const { db, clock } = caller
  if (!body.addressId) throw new Refusal('请选择收货地址')
  const { lines, ...draft } = proposeDispatch(caller, ids, body.addressId)
  // The leader may have divided an order since.
  const shown = new Map(shownGoods(body).map(({ id, quantity }) => [String(id), quantity]))
  if (lines.some(({ id, quantity }) => shown.get(String(id)) !== quantity))
    throw new Refusal('商品已变动，请返回后重新排发')
  // Refused before the goods are taken out of the stock.
  checkSum(body, draft)
  if (body.couponId && draft.paymentType === collection.platform) couponOff(caller, draft, body.couponId)
  const now = clock.now()
  const dispatch = db(dispatches).add({ ...draft, deliveryNo: '', time: now })
  dispatch.deliveryNo = `PF${tradeNumber(now, dispatch.id)}`
  for (const line of lines) {
    const former = db(dispatches).find(line.dispatchId)
    if (former) former.formerLineIds = [...(former.formerLineIds ?? []), line.id]
    line.dispatchId = dispatch.id
    // Whoever was offered the order can't have it any more.
    withdraw(waitingTransfer(db, line.orderId))
  }
  return dispatch
}
