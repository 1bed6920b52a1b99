import { specificationRoutes } from '../commerce/specifications'
import { groupCatalogue } from '../groupBuy/catalogue'

specificationRoutes('grouponGoodsSpec', groupCatalogue)
