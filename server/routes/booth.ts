import type { Booth, BoothRow } from '../../src/api/booth'
import { GroupAdminPermission, memberRole, stallState } from '../../src/utils/codes'
import { defaultCategory } from '../commerce/categories'
import { noRight } from '../commerce/catalogue'
import { checkVerified } from '../commerce/listingForm'
import { anyone, ok, page, refuse, route, signedIn, text, TokenRefused, whole, type Id } from '../core'
import { stallCatalogue } from '../stall/catalogue'
import { favouriteOf, stallFavourites } from '../stall/favourites'
import { copyStall, publish, removeStall } from '../stall/publishing'
import { settleStall } from '../stall/settleStall'
import { findStall, roleIn, stallFor } from '../stall/staff'
import { changePublished, isDraft, readStall } from '../stall/stallForm'
import { stallRecord } from '../stall/stallRecord'
import { newStall, stalls } from '../stall/stalls'
import { sizeOf } from '../world/crowds'

const newestFirst = 2
const run = 2

route('booth/select', anyone, ({ user, body, db, clock }) => {
  const isOwn = Number(body.selectType) === run
  if (isOwn && !user) throw new TokenRefused()
  const keyword = text(body.keywords ?? body.title, { name: '关键词', least: 0, most: 100 }).toLowerCase()
  const asked = Array.isArray(body.statusList) ? body.statusList : [body.status ?? []].flat()
  const statuses = asked.map(Number)
  // Drafts are their owners' business.
  const rows = db(stalls)
    .filter((stall) => !isDraft(stall) && stall.title.toLowerCase().includes(keyword))
    .filter((stall) => !isOwn || roleIn(db, stall, user).role !== memberRole.member)
    .map((stall) => settleStall(stall, clock.now()))
    .filter(({ status }) => !statuses.length || statuses.includes(status))
  rows.sort((a, b) => (Number(body.orderBy) === newestFirst ? b.time - a.time : sizeOf(b.likes) - sizeOf(a.likes)))
  return ok<BoothRow[]>(page(rows, body).map((stall) => stallRecord(db, stall, user)))
})

route('booth/selectDraft', signedIn, ({ user, body, db }) => {
  const rows = db(stalls).filter((stall) => isDraft(stall) && stall.ownerId === user.id)
  return ok<BoothRow[]>(page(rows.reverse(), body).map((stall) => stallRecord(db, stall, user)))
})

route('booth/getOne/:id', anyone, ({ user, params, db, clock }) => {
  const stall = findStall(db, params.id)
  if (isDraft(stall) && roleIn(db, stall, user).role === memberRole.member) return refuse('摊位不存在')
  return ok<Booth>(stallRecord(db, settleStall(stall, clock.now()), user))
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
  const stall = settleStall(stallFor(call, body.id, GroupAdminPermission.settings), clock.now())
  const changes = readStall(body)
  const status = Number(body.status ?? stall.status)
  if (!isDraft(stall)) {
    if (status === stallState.draft) return refuse('摊位已发布')
    changePublished(stall, changes)
  }
  const ends = status === stallState.ended && stall.status !== stallState.ended
  if (ends && stall.ownerId !== user.id) return refuse(noRight)
  Object.assign(stall, changes, ends && { status, statusSince: clock.now() })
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
  return ok<Id>(copyStall(call.db, stallFor(call, call.params.id), call.clock.now()).id, '复制成功')
})

route('booth/delete/:id', signedIn, (call) => {
  removeStall(call.db, stallFor(call, call.params.id))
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
