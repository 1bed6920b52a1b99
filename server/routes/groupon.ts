/*
 * Answers the routes for group-buys: lists, drafts and their publishing, changes, closing, and
 * charges that come later. A route first finds its row through a helper such as groupBuyFor,
 * groupBuyToEdit or helpedGroupBuy, chosen by what the caller wants to do there. What depends on
 * time is not kept current by itself, so the lists that filter by status, and update, pass rows
 * through settleGroupBuy before they look. Settings come in through readGroupon, are checked, and
 * are then assigned to the stored row.
 */
import type { GrouponAnswer, GrouponFigures, GrouponRow, GrouponStatistics, PayeeCodes } from '../../src/api/groupon'
import { groupBuyState, memberRole } from '../../src/utils/codes'
import { memberLevel } from '../account/levelRules'
import { defaultCategory } from '../commerce/categories'
import { checkVerified } from '../commerce/listingForm'
import {
  anyone,
  namedIds,
  ok,
  page,
  refuse,
  route,
  sameId,
  signedIn,
  text,
  TokenRefused,
  whole,
  lookingFor,
  type Call,
  type Db,
  type Id,
  type Town,
} from '../core'
import { charge, chargeKind, closeToCharges } from '../groupBuy/charging'
import { groupCategories } from '../groupBuy/goods'
import { groupCollects } from '../groupBuy/collects'
import { checkComplete, checkGrouponLocked, readGroupon } from '../groupBuy/grouponForm'
import { grouponRecord, grouponRow } from '../groupBuy/grouponRecord'
import { groupBuys, newGroupBuy, type GroupBuyRow } from '../groupBuy/groupBuys'
import { paidFigures } from '../groupBuy/figures'
import { findGroupBuy, groupBuyFor, groupBuyToEdit, helpedGroupBuy, roleIn } from '../groupBuy/staff'
import { groupOrders, isLive, openOrdersOf, paidBy, settleOrders } from '../groupBuy/orders'
import { orderFor } from '../groupBuy/orderActions'
import { abort, endNow, putBack, takeDown, unpaidOrdersOf } from '../groupBuy/lifecycle'
import { refundOf, tellBuyer, tellNextStep, tellOtherOfParcel } from '../groupBuy/tell'
import { progressOf } from '../groupBuy/progress'
import { copyGroupBuy, openingFrom, publish, removeGroupBuy } from '../groupBuy/publishing'
import { settleGroupBuy } from '../groupBuy/settleGroupBuy'
import type { Person } from '../world/people'

/**
 * Puts a group-buy without a closing behind those that have one. It has to be finite: two of them
 * then differ by 0, where Infinity minus Infinity would give the sort NaN.
 */
const never = Number.MAX_SAFE_INTEGER

/** What stands first has the lowest. By the list's `sortType`: closing soon, nearly full, and recommended: the newest. */
const places: ((town: Town, row: GroupBuyRow) => number)[] = [
  (_, { endTime = never }) => endTime,
  (town, row) => -progressOf(town, row),
  (_, { startTime = 0 }) => -startTime,
]

/**
 * Shared by selectType in the list and mode in the statistics: 1 means run by the person, another
 * number ordered in by them.
 */
const isOwn = 1

route('groupon/select', anyone, (call) => {
  const { user, body, db, clock } = call
  // The route is open to anyone, but a selectType asks for somebody's own list, so a guest must
  // sign in first.
  if (body.selectType !== undefined && !user) throw new TokenRefused()
  const isNamed = lookingFor(text(body.title, { name: '关键词', least: 0, most: 100 }))
  const now = clock.now()
  // The status is compared only after settling, as time may have changed it. The loose == lets '1'
  // from a query match 1, and a missing status compares the row's with itself, so nothing drops
  // out.
  const rows = db(groupBuys)
    .filter((row) => row.published && isNamed(row.title))
    .filter((row) => !body.tagId || row.tagIds.some((id) => sameId(id, body.tagId as Id)))
    .filter((row) => body.selectType === undefined || belongs(db, row, user, Number(body.selectType)))
    .map((row) => settleGroupBuy(row, now))
    .filter(({ status }) => (body.status ?? status) == status)
    // The newer of two that are equal stands first.
    .reverse()
  // Number(NaN) finds no entry in places, and neither does an unknown sortType. Each row then gets
  // 0, and as the sort is stable the order stays newest first.
  const placeOf = places[Number(body.sortType ?? NaN)] ?? (() => 0)
  // The place is worked out once for each row, not at every comparison. Lowest comes first, so
  // progress of 80 becomes -80 and stands before -20.
  const placed = rows.map((row) => ({ row, place: placeOf(call, row) })).sort((a, b) => a.place - b.place)
  return ok<GrouponRow[]>(page(placed, body).map(({ row }) => grouponRow(call, row, user)))
})

/**
 * Decides whether a group-buy is in somebody's list: for isOwn they must have a role there beyond
 * member, otherwise an order that is still live. The user may be missing, and a guest's undefined
 * id matches no order.
 */
const belongs = (db: Db, row: GroupBuyRow, user: Person | undefined, selectType: number) =>
  selectType === isOwn
    ? roleIn(db, row, user).role !== memberRole.member
    : db(groupOrders).filter((order) => order.grouponId === row.id && order.userId === user?.id && isLive(order))
        .length > 0

route('groupon/selectDraftData', signedIn, (call) => {
  const { user, body, db } = call
  // Publishing or removing a row takes it off this list, and nobody but its owner sees it here,
  // helpers included.
  const rows = db(groupBuys).filter((row) => !row.published && !row.isRemoved && row.ownerId === user.id)
  return ok<GrouponRow[]>(page(rows.reverse(), body).map((row) => grouponRow(call, row, user)))
})

route('groupon/getOne/:id', anyone, (call) => {
  const { user, params, db, clock } = call
  const row = findGroupBuy(db, params.id)
  // Those without a role there are told that the group-buy does not exist, so the answer does not
  // give the draft away.
  if (!row.published && roleIn(db, row, user).role === memberRole.member) return refuse('拼团不存在')
  return ok<GrouponAnswer>(grouponRecord(call, settleGroupBuy(row, clock.now()), user))
})

type SignedInCall = Call<string, typeof signedIn>

/**
 * Used by both create and draft. It does not ask whether the form is complete: the create route
 * does that before it calls, so that nothing is stored when something is missing.
 */
function create(call: SignedInCall) {
  checkVerified(call)
  const { db, user, body } = call
  const groupBuy = db(groupBuys).add(newGroupBuy(user.id, readGroupon(body)))
  // A type of 0 starts out with a default category. shopId holds the id of the group-buy here.
  if (!groupBuy.type) db(groupCategories).add({ ...defaultCategory, shopId: groupBuy.id })
  return groupBuy.id
}

route('groupon/create', signedIn, (call) => {
  checkComplete(readGroupon(call.body))
  return ok<Id>(create(call), '创建成功')
})

route('groupon/draft', signedIn, (call) => {
  // Without an id this begins a new draft; with one it writes over the draft that is there.
  // Neither way runs checkComplete, so a half-filled form can be kept.
  if (!call.body.id) return ok<Id>(create(call), '保存成功')
  const groupBuy = groupBuyFor(call, call.body.id)
  // Saving here would go round checkGrouponLocked; what has been published can only be changed
  // through update.
  if (groupBuy.published) return refuse('拼团已发布，不能存为草稿')
  Object.assign(groupBuy, readGroupon(call.body))
  return ok<Id>(groupBuy.id, '保存成功')
})

route('groupon/update', signedIn, (call) => {
  const now = call.clock.now()
  // Settled first, because isWaiting below depends on the status as of now.
  const groupBuy = settleGroupBuy(groupBuyToEdit(call, call.body.id), now)
  const changes = readGroupon(call.body)
  const isWaiting = groupBuy.published && groupBuy.status === groupBuyState.waiting
  // The in test tells a field that was sent empty from one that was not sent: clearing the opening
  // opens the group-buy now, leaving it out changes nothing.
  if (isWaiting && 'startTime' in changes) changes.startTime = openingFrom(changes.startTime, now)
  // The form may send only some fields, so the row is checked as it would be after the change.
  // checkGrouponLocked needs the old values beside the new ones, so both checks must come before
  // Object.assign.
  checkComplete({ ...groupBuy, ...changes })
  if (groupBuy.published) checkGrouponLocked(groupBuy, changes)
  Object.assign(groupBuy, changes)
  return ok(null, '保存成功')
})

/** A second call after a lost answer finds it done. */
route('groupon/publish/:id', signedIn, (call) => {
  const groupBuy = groupBuyFor(call, call.params.id)
  checkVerified(call)
  // Publishing is skipped when it has been done, so a repeated call opens no second group chat.
  if (!groupBuy.published) publish(call, call.user, groupBuy)
  return ok(null, '发布成功')
})

route('groupon/copy/:id', signedIn, (call) => {
  checkVerified(call)
  return ok<Id>(copyGroupBuy(call, groupBuyFor(call, call.params.id)).id, '复制成功')
})

route('groupon/delete/:id', signedIn, (call) => {
  const groupBuy = groupBuyFor(call, call.params.id)
  // Brings the orders up to date before the open ones are counted, since the deletion hangs on
  // that count.
  settleOrders(call)
  if (openOrdersOf(call.db, groupBuy.id).length) return refuse('还有未完成的订单，不能删除')
  removeGroupBuy(call.db, groupBuy)
  return ok(null, '删除成功')
})

/** The codes to which buyers send their money, for both sides of an order there. */
route('groupon/selectPayTypePic', signedIn, ({ db, user, body }) => {
  // Anything but a list counts as empty, and ids that find no group-buy drop out on the next line.
  const ids = Array.isArray(body.ids) ? body.ids : []
  const rows = ids.flatMap((id) => db(groupBuys).find(id) ?? [])
  // An order of any state is enough here, unlike in belongs, which asks for a live one. Group-buys
  // that are not allowed are left out without a refusal.
  const isAllowed = (row: GroupBuyRow) =>
    belongs(db, row, user, isOwn) ||
    db(groupOrders).filter((order) => order.grouponId === row.id && order.userId === user.id).length > 0
  return ok<PayeeCodes[]>(
    rows
      .filter(isAllowed)
      .map(({ title, payTypeOne = null, payTypeTwo = null }) => ({ title, payTypeOne, payTypeTwo })),
  )
})

route('groupon/selectMyCollect', signedIn, (call) => {
  const { db, user, body, clock } = call
  // The order is that in which they were collected, latest first, whatever the age of the
  // group-buy itself.
  const rows = db(groupCollects)
    .filter((collect) => collect.userId === user.id)
    .reverse()
    .map(({ grouponId }) => settleGroupBuy(findGroupBuy(db, grouponId), clock.now()))
    .filter(({ status }) => (body.status ?? status) == status)
  return ok<GrouponRow[]>(page(rows, body).map((row) => grouponRow(call, row, user)))
})

/** `mode` 1 counts the group-buys that somebody runs, 0 those in which they have ordered. */
route('groupon/getUserStatisticData/:mode', signedIn, (call) => {
  const { db, user, params, clock } = call
  const mode = whole(params.mode, { name: '身份', most: 1 })
  const rows = db(groupBuys)
    .filter((row) => row.published && belongs(db, row, user, mode))
    .map((row) => settleGroupBuy(row, clock.now()))
  const count = (isCounted: (row: GroupBuyRow) => boolean) => rows.filter(isCounted).length
  // For mode 1 the level is the one kept on the user, otherwise it follows from what they have
  // paid. completed goes by progress and not by status, so one group-buy can be counted there and
  // as open or closed too.
  return ok<GrouponStatistics>({
    level: mode === isOwn ? user.leaderLevel : memberLevel(db, paidBy(db, user)),
    progress: count(({ status }) => status === groupBuyState.open),
    expired: count(({ status }) => status === groupBuyState.closed),
    completed: count((row) => progressOf(call, row) >= 100),
  })
})

route('groupon/getStatisticData/:id', signedIn, (call) =>
  ok<GrouponFigures>(paidFigures(call, helpedGroupBuy(call, call.params.id).id)),
)

/** What the leader charges later, which is theirs alone; that nothing more will come, an admin may say as well. */
route('groupon/additionallyCharge', signedIn, (call) => {
  const { db, user, body } = call
  // Each order is looked up from the seller's side before anything is changed.
  const orders = namedIds(body.orderIds).map((id) => orderFor(call, id, 'seller'))
  if (!orders.length) return refuse('请选择要操作的订单')
  const isClosing = Number(body.addType) === chargeKind.noMore
  // The orders may come from several group-buys, so each one is asked for. The result is not used:
  // the call is there for its refusal.
  if (!isClosing) for (const { grouponId } of orders) groupBuyFor({ db, user }, grouponId)
  if (!isClosing) charge(call, orders, body)
  // When closing, the people told are those of the orders that closeToCharges returns, not of all
  // that were sent in.
  for (const order of isClosing ? closeToCharges(call, orders) : orders) tellNextStep(call, order)
  return ok(null, '操作成功')
})

/**
 * Makes one route for each change of state, since the three differ only in path, words and action.
 * The path is put together from a plain string, so its type does not know the id parameter, which
 * is why params is cast.
 */
const step = (path: string, done: string, take: (town: Town, groupBuy: GroupBuyRow) => void) =>
  route(`groupon/${path}/:id`, signedIn, (call) => {
    take(call, groupBuyFor(call, (call.params as { id: string }).id))
    return ok(null, done)
  })
step('suspendGroupon', '下架成功', takeDown)
step('startGroupon', '上架成功', putBack)
step('endGroupon', '截团成功', endNow)

route('groupon/abortiveGroupon/:id', signedIn, (call) => {
  const { orders, parcels } = abort(call, groupBuyFor(call, call.params.id))
  for (const parcel of parcels) tellOtherOfParcel(call, parcel, '已取消')
  // refundOf runs after abort, so it sees the order as the cancelling has left it.
  for (const order of orders) tellBuyer(call, order, `已流团${refundOf(call.db, order)}`)
  return ok(null, '流团成功')
})

/** Answers how many orders still wait for a payment. */
route('groupon/validateEndGroup/:id', signedIn, (call) =>
  ok<number>(unpaidOrdersOf(call, groupBuyFor(call, call.params.id)).length),
)
