import type { Booth, BoothCenterStatistic, BoothFigures, BoothRow, StallCode } from '../../src/api/booth'
import type { Payee } from '../../src/api/payee'
import { memberRole, stallState } from '../../src/utils/codes'
import { defaultCategory } from '../commerce/categories'
import { noRight } from '../commerce/catalogue'
import { checkVerified } from '../commerce/listingForm'
import { anyone, ok, page, refuse, route, signedIn, text, TokenRefused, whole, lookingFor, type Id } from '../core'
import { stallCatalogue } from '../stall/catalogue'
import { centerFigures, paidFigures } from '../stall/figures'
import { favouriteOf, stallFavourites } from '../stall/favourites'
import { openOrdersOf, ordersOf } from '../stall/orders'
import { highestNumber, settleStalls } from '../stall/queue'
import { close, end, open } from '../stall/opening'
import { copyStall, publish, removeStall } from '../stall/publishing'
import { settleStall } from '../stall/settleStall'
import { scanStall, stallCode } from '../stall/stallCode'
import { findStall, helpedStall, roleIn, stallFor, stallToEdit } from '../stall/staff'
import { changePublished, isDraft, isShown, readStall } from '../stall/stallForm'
import { stallRecord, stallRow } from '../stall/stallRecord'
import { newStall, stalls } from '../stall/stalls'
import { tellEnded, tellLineOfEnd } from '../stall/tell'
import { noteVisit, visitedBy } from '../stall/visits'
import { sizeOf } from '../world/crowds'

const newestFirst = 2
/** What `selectType` asks for: stalls that somebody has been to, or helps to run. */
const [visited, run] = [1, 2]

route('booth/select', anyone, ({ user, body, db, clock }) => {
  const choice = Number(body.selectType)
  if (choice && !user) throw new TokenRefused()
  settleStalls({ db, clock })
  const isNamed = lookingFor(text(body.keywords ?? body.title, { name: '关键词', least: 0, most: 100 }))
  const isLatest = Number(body.sortType) === 1
  // The latest are asked for together with a status that would leave only those that have never opened.
  const asked = Array.isArray(body.statusList) ? body.statusList : isLatest ? [] : [body.status ?? []].flat()
  const statuses = asked.map(Number)
  const visits = user ? visitedBy(db, user) : new Set<number>()
  // Drafts are their owners' business.
  const rows = db(stalls)
    .filter((stall) => isShown(stall) && isNamed(stall.title))
    .filter(({ id }) => choice !== visited || visits.has(id))
    .filter((stall) => choice !== run || roleIn(db, stall, user).role !== memberRole.member)
    .filter(({ status }) => !statuses.length || statuses.includes(status))
  rows.sort((a, b) =>
    isLatest || Number(body.orderBy) === newestFirst ? b.time - a.time : sizeOf(b.likes) - sizeOf(a.likes),
  )
  return ok<BoothRow[]>(page(rows, body).map((stall) => stallRow({ db, clock }, stall, user)))
})

route('booth/selectDraft', signedIn, ({ user, body, db, clock }) => {
  const rows = db(stalls).filter((stall) => isDraft(stall) && stall.ownerId === user.id)
  return ok<BoothRow[]>(page(rows.reverse(), body).map((stall) => stallRow({ db, clock }, stall, user)))
})

route('booth/getOne/:id', anyone, ({ user, params, db, clock }) => {
  const stall = findStall(db, params.id)
  const isStaff = roleIn(db, stall, user).role !== memberRole.member
  if (stall.isRemoved || (isDraft(stall) && !isStaff)) return refuse('摊位不存在')
  settleStalls({ db, clock })
  if (user && !isStaff) noteVisit(db, stall.id, user)
  return ok<Booth>(stallRecord({ db, clock }, stall, user))
})

route('booth/add', signedIn, (call) => {
  const { user, body, db, clock } = call
  checkVerified(call)
  const stall = db(stalls).add(newStall(user.id, clock.now(), readStall(body)))
  db(stallCatalogue.categories).add({ ...defaultCategory, shopId: stall.id })
  return ok<Id>(stall.id, '保存成功')
})

/** Pages send the whole record; of its state only the end counts, which its owner alone may bring about. */
route('booth/update', signedIn, (call) => {
  const { body, user, clock } = call
  const stall = settleStall(stallToEdit(call, body.id), clock.now())
  const changes = readStall(body)
  const status = Number(body.status ?? stall.status)
  if (!isDraft(stall)) {
    if (status === stallState.draft) return refuse('摊位已发布')
    changePublished(stall, changes)
  }
  const ends = status === stallState.ended && stall.status !== stallState.ended
  if (ends && stall.ownerId !== user.id) return refuse(noRight)
  Object.assign(stall, changes)
  if (ends) {
    settleStalls(call)
    tellLineOfEnd(call, stall.id)
    for (const order of end(call, stall)) tellEnded(call, order)
  }
  return ok(null, '保存成功')
})

/** A second call after a lost answer finds it done. */
route('booth/publish/:id/:openNow', signedIn, (call) => {
  const stall = stallFor(call, call.params.id)
  checkVerified(call)
  const openNow = whole(call.params.openNow, { name: '开摊状态', most: 1 }) === 1
  if (isDraft(stall)) publish(call.user, stall, openNow, call.clock.now())
  return ok(null, '发布成功')
})

route('booth/copy/:id', signedIn, (call) => {
  checkVerified(call)
  return ok<Id>(copyStall(call, stallFor(call, call.params.id)).id, '复制成功')
})

route('booth/delete/:id', signedIn, (call) => {
  const stall = stallFor(call, call.params.id)
  settleStalls(call)
  if (openOrdersOf(call.db, stall.id).length) return refuse('还有未完成的订单，不能删除摊位')
  tellLineOfEnd(call, stall.id)
  removeStall(call.db, stall)
  return ok(null, '删除成功')
})

route('booth/collect/insert', signedIn, ({ db, user, body }) => {
  const { id: stallId } = findStall(db, body.boothId)
  if (!favouriteOf(db, stallId, user)) db(stallFavourites).add({ stallId, userId: user.id })
  return ok(null, '收藏成功')
})

route('booth/collect/delete', signedIn, ({ db, user, body }) => {
  const kept = favouriteOf(db, Number(body.boothId), user)
  if (kept) db(stallFavourites).remove(kept.id)
  return ok(null, '取消收藏成功')
})

route('booth/selectMyAttentionBooth', signedIn, ({ db, user, body, clock }) => {
  settleStalls({ db, clock })
  const statuses = (Array.isArray(body.statusList) ? body.statusList : []).map(Number)
  const kept = db(stallFavourites)
    .filter(({ userId }) => userId === user.id)
    .flatMap(({ stallId }) => db(stalls).find(stallId) ?? [])
    .filter((stall) => isShown(stall))
    .filter(({ status }) => !statuses.length || statuses.includes(status))
  return ok<BoothRow[]>(page(kept.reverse(), body).map((stall) => stallRow({ db, clock }, stall, user)))
})

route('booth/open/:id', signedIn, (call) => {
  open(call, helpedStall(call, call.params.id))
  return ok(null, '已开摊')
})

route('booth/close/:id', signedIn, (call) => {
  close(call, helpedStall(call, call.params.id))
  return ok(null, '已收摊')
})

const showCode = (path: 'generateCode' | 'getDynamicQrCode') =>
  route(`booth/${path}/:id`, signedIn, (call) =>
    ok<StallCode>(stallCode(helpedStall(call, call.params.id), call.clock.now())),
  )
showCode('generateCode')
showCode('getDynamicQrCode')

route('booth/scanQrCode', signedIn, (call) => {
  scanStall(call, call.body)
  return ok(null, '扫码成功')
})

route('booth/getBoothMaxSerialNo/:id', anyone, ({ db, params }) =>
  ok<number>(highestNumber(db, findStall(db, params.id).id)),
)

route('booth/getStatisticData/:mode', signedIn, (call) =>
  ok<BoothCenterStatistic>(centerFigures(call, call.user, Number(call.params.mode))),
)

route('booth/getBoothStatisticData/:id', signedIn, (call) =>
  ok<BoothFigures>(paidFigures(call, helpedStall(call, call.params.id).id)),
)

/** Whoever buys there pays to these codes. */
route('booth/selectPayTypePic/:id', signedIn, ({ db, user, params }) => {
  const stall = findStall(db, params.id)
  const isSide =
    roleIn(db, stall, user).role !== memberRole.member ||
    ordersOf(db, stall.id).some(({ userId }) => userId === user.id)
  const { payTypeOne, payTypeTwo } = stall
  return isSide ? ok<Pick<Payee, 'payTypeOne' | 'payTypeTwo'>>({ payTypeOne, payTypeTwo }) : refuse(noRight)
})
