import type { GoodsFigures } from '../../src/api/goods'
import { goodsFigures } from '../commerce/figures'
import { goodsRoutes } from '../commerce/goods'
import { ok, route, signedIn } from '../core'
import { storeCatalogue } from '../store/catalogue'
import { helpedStore } from '../store/staff'

goodsRoutes('personalStoreGoodsMaster', storeCatalogue, { read: 'select' })

route('personalStoreGoodsMaster/getStatisticData/:id', signedIn, (call) =>
  ok<GoodsFigures>(goodsFigures(call, storeCatalogue, helpedStore(call, call.params.id).id)),
)
