import type { GoodsFigures } from '../../src/api/goods'
import { getCodeLabel } from '../../src/utils/codeTable'
import { goodsFigures } from '../commerce/figures'
import { goodsRoutes, rowsOf } from '../commerce/goods'
import { ok, route, signedIn, whole } from '../core'
import { dateTime } from '../core/time'
import { sendWorkbook } from '../core/workbook'
import { groupCatalogue } from '../groupBuy/catalogue'
import { helpedGroupBuy } from '../groupBuy/helpers'
import { groupOrders, linesOf, settleOrders } from '../groupBuy/orders'
import { people } from '../world/people'

goodsRoutes('grouponGoodsMaster', groupCatalogue)

route('grouponGoodsMaster/getStatisticData/:id', signedIn, (call) =>
  ok<GoodsFigures>(goodsFigures(call.db, groupCatalogue, helpedGroupBuy(call, call.params.id).id)),
)

/** How far the goods have come: something that their buyers wait for, so specifications and bundles are no obstacle. */
route('grouponGoodsMaster/batchUpdateGoodsStatus', signedIn, (call) => {
  const goodsStatus = whole(call.body.goodsStatus, { name: '到货状态', most: 3 })
  for (const goods of rowsOf(call, groupCatalogue)) goods.goodsStatus = goodsStatus
  return ok(null, '修改成功')
})

const columns = ['订单号', '下单时间', '买家', '状态', '商品', '规格', '数量', '金额', '备注']

/** A row for each goods, so that a table can sum them up. */
route('grouponGoodsMaster/export/:id', signedIn, (call) => {
  const { db, params } = call
  const groupBuy = helpedGroupBuy(call, params.id)
  settleOrders(call)
  const orders = db(groupOrders).filter(({ grouponId }) => grouponId === groupBuy.id)
  const rows = orders.flatMap((order) =>
    linesOf(db, order.id).map((line) => [
      ...[order.orderNo, dateTime(order.time), db(people).find(order.userId)?.name ?? ''],
      ...[getCodeLabel('OrderStatus', order.status), line.name, line.specName],
      ...[line.quantity, line.gift ? 0 : (line.price * line.quantity) / 100, order.remark ?? ''],
    ]),
  )
  return sendWorkbook(call.request, '订单数据', [columns, ...rows])
})
