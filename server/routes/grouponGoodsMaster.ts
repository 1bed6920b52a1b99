import { goodsRoutes, rowsOf } from '../commerce/goods'
import { ok, route, signedIn, whole } from '../core'
import { sendWorkbook } from '../core/workbook'
import { groupCatalogue } from '../groupBuy/catalogue'

goodsRoutes('grouponGoodsMaster', groupCatalogue)

/** How far the goods have come: something that their buyers wait for, so specifications and bundles are no obstacle. */
route('grouponGoodsMaster/batchUpdateGoodsStatus', signedIn, (call) => {
  const goodsStatus = whole(call.body.goodsStatus, { name: '到货状态', most: 3 })
  for (const goods of rowsOf(call, groupCatalogue)) goods.goodsStatus = goodsStatus
  return ok(null, '修改成功')
})

route('grouponGoodsMaster/export/:id', signedIn, ({ request }) =>
  sendWorkbook(request, '订单数据', [['订单号', '买家', '商品', '规格', '数量', '金额']]),
)
