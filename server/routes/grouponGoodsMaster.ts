import type { GoodsFigures } from '../../src/api/goods'
import { GroupAdminPermission, scheduleDeed } from '../../src/utils/codes'
import { getCodeLabel } from '../../src/utils/codeTable'
import { goodsOf } from '../commerce/catalogue'
import { goodsFigures } from '../commerce/figures'
import { goodsRoutes, rowsOf } from '../commerce/goods'
import { ok, refuse, route, signedIn, whole } from '../core'
import { dateTime } from '../core/time'
import { sendWorkbook } from '../core/workbook'
import { groupCatalogue } from '../groupBuy/catalogue'
import { groupBuyFor, helpedGroupBuy } from '../groupBuy/staff'
import { groupOrders, linesOf, settleOrders } from '../groupBuy/orders'
import { note } from '../groupBuy/schedule/records'
import { people } from '../world/people'

goodsRoutes('grouponGoodsMaster', groupCatalogue)

route('grouponGoodsMaster/getStatisticData/:id', signedIn, (call) =>
  ok<GoodsFigures>(goodsFigures(call, groupCatalogue, helpedGroupBuy(call, call.params.id).id)),
)

/** How far the goods have come: something that their buyers wait for, so specifications and bundles are no obstacle. */
route('grouponGoodsMaster/batchUpdateGoodsStatus', signedIn, (call) => {
  const goodsStatus = whole(call.body.goodsStatus, { name: '到货状态', most: 3 })
  for (const goods of rowsOf(call, groupCatalogue)) goods.goodsStatus = goodsStatus
  return ok(null, '修改成功')
})

/** More sets of every goods of a box; of all of them or of none. */
route('grouponGoodsMaster/batchUpdateStockByTypeId', signedIn, (call) => {
  const { db, body, user } = call
  const { id: grouponId } = groupBuyFor(call, body.grouponId, GroupAdminPermission.goods)
  const typeId = Number(body.typeId)
  const quantity = whole(body.residue, { name: '加配数量', least: 1, most: groupCatalogue.mostPieces })
  const rows = goodsOf(db, groupCatalogue, grouponId).filter(({ categoryId }) => categoryId === typeId)
  if (!rows.length) return refuse('该分盒还没有商品')
  const full = rows.find(({ residue }) => residue + quantity > groupCatalogue.mostPieces)
  if (full) return refuse(`「${full.name}」库存不能超过${groupCatalogue.mostPieces}`)
  for (const goods of rows) goods.residue += quantity
  note(call, user, { type: scheduleDeed.addSets, grouponId, typeId, more: { quantity } })
  return ok(null, '加配成功')
})

const columns = ['订单编号', '下单时间', '买家', '状态', '商品', '规格', '数量', '金额', '备注']

/** A row for each goods, so that a table can sum them up. */
route('grouponGoodsMaster/export/:id', signedIn, (call) => {
  const { db, params } = call
  const groupBuy = helpedGroupBuy(call, params.id)
  settleOrders(call)
  const orders = db(groupOrders).filter(({ grouponId }) => grouponId === groupBuy.id)
  const rows = orders.flatMap((order) =>
    linesOf(db, order.id).map((line) => [
      order.orderNo,
      dateTime(order.time),
      db(people).find(order.userId)?.name ?? '',
      getCodeLabel('OrderStatus', order.status),
      line.name,
      line.specName,
      line.quantity,
      line.gift ? 0 : (line.price * line.quantity) / 100,
      order.remark ?? '',
    ]),
  )
  return sendWorkbook(call.request, '订单数据', [columns, ...rows])
})
