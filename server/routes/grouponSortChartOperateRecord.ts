import type { SortChartOperateRecord } from '../../src/api/grouponSortChartOperateRecord'
import { GroupAdminPermission, scheduleDeed } from '../../src/utils/codes'
import { anyone, ok, page, route, signedIn, whole } from '../core'
import { findGroupBuy, groupBuyFor } from '../groupBuy/staff'
import { holderOf } from '../groupBuy/schedule/chart'
import { note, recordsOf } from '../groupBuy/schedule/records'
import { scheduleSlots } from '../groupBuy/schedule/slots'

route('grouponSortChartOperateRecord/select', anyone, ({ db, body }) => {
  const rows = recordsOf(db, findGroupBuy(db, body.grouponId).id)
  return { ...ok<SortChartOperateRecord[]>(page(rows, body)), total: rows.length }
})

const place = (value: unknown) => whole(value, { name: '位次', least: 1, most: 99_999 })

/** What a leader has dragged, after the new order has been saved. Names, role and time are the server's own. */
route('grouponSortChartOperateRecord/batchInsert/:grouponId/:typeId', signedIn, (call) => {
  const { db, sent, params } = call
  const { id: grouponId } = groupBuyFor(call, params.grouponId, GroupAdminPermission.orders)
  for (const move of Array.isArray(sent) ? sent : []) {
    const slot = db(scheduleSlots).find(move?.id)
    if (!slot) continue
    const { order } = holderOf(db, slot)
    if (order.grouponId !== grouponId) continue
    const more = { originLocation: place(move.originLocation), currLocation: place(move.currLocation) }
    note(call, call.user, {
      type: scheduleDeed.move,
      grouponId,
      memberId: order.userId,
      goodsId: slot.goodsId,
      orderId: order.id,
      more,
    })
  }
  return ok(null, '保存成功')
})
