import type { PersonalStore, PersonalStoreRow, PersonalStoreStatistics } from '../../src/api/personalStore'
import type { Payee } from '../../src/api/payee'
import { storeRole, storeState } from '../../src/utils/codes'
import { checkVerified } from '../commerce/listingForm'
import { anyone, ok, page, refuse, route, sameId, signedIn, whole, type Call, type Db, type Id } from '../core'
import { findStore, helpedStore, storeFor, storeRoleOf, storeToEdit } from '../store/staff'
import { openOrdersOf, settleStoreOrders, storeOrders } from '../store/orders'
import { copyStore, createStore, end, publish, removeStore } from '../store/publishing'
import { changePublished, isDraft, readStore } from '../store/storeForm'
import { storeRecord, storeRow } from '../store/storeRecord'
import { stores } from '../store/stores'
import { tellEnded } from '../store/tell'
import { praiseFor } from '../posts/praise'
import type { Person } from '../world/people'

const newest = 2
const popular = 1

route('personalStore/selectBusinessList', anyone, ({ body, db }) => {
  const open = db(stores).filter(({ status, systemDisable }) => status === storeState.open && !systemDisable)
  const rows = open.filter((store) => !body.typeId || sameId(store.typeId, body.typeId as Id))
  if (Number(body.orderBy) === popular) {
    rows.sort((a, b) => praiseFor(db, b.ownerId) - praiseFor(db, a.ownerId))
  }
  if (Number(body.orderBy) === newest) rows.reverse()
  return ok<PersonalStoreRow[]>(page(rows, body).map((store) => storeRow(db, store)))
})

route('personalStore/selectDraft', signedIn, ({ db, user, body }) => {
  const rows = db(stores).filter((store) => isDraft(store) && store.ownerId === user.id)
  return ok<PersonalStoreRow[]>(page(rows.reverse(), body).map((store) => storeRow(db, store)))
})

/** What somebody owns or helps to run, the newest first. */
const runBy = (db: Db, user: Person) =>
  db(stores)
    .filter((store) => !isDraft(store) && storeRoleOf(db, store, user) !== storeRole.buyer)
    .reverse()

route('personalStore/selectManagerList', signedIn, ({ db, user, body }) => {
  const statuses = (Array.isArray(body.statusList) ? body.statusList : []).map(Number)
  const rows = runBy(db, user).filter(({ status }) => !statuses.length || statuses.includes(status))
  return ok<PersonalStoreRow[]>(page(rows, body).map((store) => storeRow(db, store)))
})

route('personalStore/selectStatisticData', signedIn, ({ db, user }) => {
  const count = (wanted: number) => runBy(db, user).filter(({ status }) => status === wanted).length
  return ok<PersonalStoreStatistics>({ businessNum: count(storeState.open), endNum: count(storeState.ended) })
})

/** Of somebody else's draft one learns only that it is one. */
route('personalStore/select/:id', anyone, ({ db, user, params }) => {
  const store = findStore(db, params.id)
  const isHidden = isDraft(store) && storeRoleOf(db, store, user) === storeRole.buyer
  return ok<PersonalStore | Pick<PersonalStore, 'id' | 'status'>>(
    isHidden ? { id: store.id, status: store.status } : storeRecord(db, store, user),
  )
})

/** A new draft, or the owner's draft as it is written by now. */
function keepDraft(call: Call<string, typeof signedIn>) {
  const { db, user, body } = call
  const form = readStore(body)
  if (!body.id) {
    checkVerified(call)
    return ok<Id>(createStore(db, user, form).id, '保存成功')
  }
  const store = storeFor(call, body.id)
  // Its publishing may have been told to another phone, or to nobody.
  if (!isDraft(store)) return refuse('店铺已发布')
  Object.assign(store, form)
  return ok<Id>(store.id, '保存成功')
}
route('personalStore/insert', signedIn, keepDraft)
route('personalStore/saveDraft', signedIn, keepDraft)

route('personalStore/update', signedIn, (call) => {
  const { db, user, body } = call
  const store = storeToEdit(call, body.id)
  const changes = readStore(body)
  if (!isDraft(store)) changePublished(db, user, store, changes)
  Object.assign(store, changes)
  return ok(null, '保存成功')
})

/** A second call after a lost answer finds it done. */
route('personalStore/publish/:id', signedIn, (call) => {
  const store = storeFor(call, call.params.id)
  checkVerified(call)
  if (isDraft(store)) publish(call, call.user, store)
  return ok(null, '发布成功')
})

/** Takes an open store down, and puts it up again. */
route('personalStore/changeStatus/:id/:status', signedIn, (call) => {
  const store = storeFor(call, call.params.id)
  const status = whole(call.params.status, { name: '店铺状态', least: storeState.open, most: storeState.takenDown })
  if (isDraft(store)) return refuse('店铺还没有发布')
  if (store.status === storeState.ended) return refuse('店铺已结束')
  store.status = status
  return ok(null, status === storeState.open ? '上架成功' : '下架成功')
})

route('personalStore/finish/:id', signedIn, (call) => {
  for (const order of end(call, storeFor(call, call.params.id))) tellEnded(call, order)
  return ok(null, '店铺已结束')
})

route('personalStore/delete/:id', signedIn, (call) => {
  const store = storeFor(call, call.params.id)
  settleStoreOrders(call)
  if (openOrdersOf(call.db, store.id).length) return refuse('还有未完成的订单，不能删除店铺')
  removeStore(call.db, store)
  return ok(null, '删除成功')
})

route('personalStore/copy/:id', signedIn, (call) => {
  const store = helpedStore(call, call.params.id)
  checkVerified(call)
  return ok<Id>(copyStore(call, call.user, store).id, '复制成功')
})

/** For both sides of an order, and nobody else. */
route('personalStore/selectPayTypePic/:id', signedIn, (call) => {
  const store = findStore(call.db, call.params.id)
  const buys = call
    .db(storeOrders)
    .filter((order) => order.storeId === store.id && order.userId === call.user.id).length
  const { payTypeOne = null, payTypeTwo = null } = buys ? store : helpedStore(call, store.id)
  return ok<Pick<Payee, 'payTypeOne' | 'payTypeTwo'>>({ payTypeOne, payTypeTwo })
})
