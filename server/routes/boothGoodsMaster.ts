import type { GoodsFigures } from '../../src/api/goods'
import { goodsFigures } from '../commerce/figures'
import { goodsRoutes } from '../commerce/goods'
import { ok, route, signedIn } from '../core'
import { stallCatalogue } from '../stall/catalogue'
import { helpedStall } from '../stall/staff'

goodsRoutes('boothGoodsMaster', stallCatalogue)

route('boothGoodsMaster/getStatisticData/:id', signedIn, (call) =>
  ok<GoodsFigures>(goodsFigures(call, stallCatalogue, helpedStall(call, call.params.id).id)),
)
