import type { SortChartColumn, SortChartSplitRecord, SortChartUserRow } from '../../src/api/grouponSortChart'
import { transferScope } from '../../src/utils/codes'
import { anyone, ok, route, signedIn, type Call, type Id } from '../core'
import { findGroupBuy } from '../groupBuy/staff'
import { orderFor } from '../groupBuy/orderActions'
import { settleOrders } from '../groupBuy/orders'
import { chartOf, goodsByPerson, membersOf } from '../groupBuy/schedule/chart'
import { divideOrder } from '../groupBuy/schedule/dividing'
import { reorder, riseSlot, slotFor, undoSlot } from '../groupBuy/schedule/moving'
import { removeSplit, split, splitOf } from '../groupBuy/schedule/splitting'
import { tellCancelled } from '../groupBuy/tell'
import { checkGivable, checkGiver, startTransfer } from '../groupBuy/transfers'

/** The schedule of a box, for everybody who looks at the group-buy. */
const read = <Data>(path: string, answer: (db: Call['db'], grouponId: number, typeId: number) => Data) =>
  route(`grouponSortChart/${path}/:grouponId/:typeId`, anyone, (call) => {
    settleOrders(call)
    const { grouponId, typeId } = call.params as { grouponId: string; typeId: string }
    return ok<Data>(answer(call.db, findGroupBuy(call.db, grouponId).id, Number(typeId)))
  })
read<SortChartColumn[]>('select', chartOf)
read('selectByUserHead', goodsByPerson)
read<SortChartUserRow[]>('selectByUserBody', membersOf)
read<SortChartSplitRecord | null>('getSplitRecord', (db, _grouponId, typeId) => splitOf(db, typeId) ?? null)

route('grouponSortChart/preSplit', signedIn, (call) => {
  split(call, call.body)
  return ok(null, '拆出超配成功')
})

route('grouponSortChart/chartSplit', signedIn, (call) => {
  for (const order of removeSplit(call, call.body)) tellCancelled(call, order)
  return ok(null, '删除超配成功')
})

route('grouponSortChart/undoSort/:id', signedIn, (call) => {
  tellCancelled(call, undoSlot(call, call.params.id))
  return ok(null, '撤排成功')
})

route('grouponSortChart/reorder/:grouponId', signedIn, (call) => {
  reorder(call, call.params.grouponId, call.sent)
  return ok(null, '排序修改成功')
})

route('grouponSortChart/riseIndex', signedIn, (call) => {
  riseSlot(call, call.body.id)
  return ok(null, '调整成功')
})

/** One goods of an order can only be given away in an order of its own. */
route('grouponSortChart/transOrder', signedIn, (call) => {
  const { orderId, chartId, transferType } = call.body
  if (Number(transferType) !== transferScope.oneGoods)
    return ok<Id>(startTransfer(call, orderFor(call, orderId, 'either')).id)
  const { slot, order } = slotFor(call, chartId)
  checkGiver(call.db, order, call.user)
  checkGivable(call.db, order)
  return ok<Id>(startTransfer(call, divideOrder(call, order, [slot])).id)
})
