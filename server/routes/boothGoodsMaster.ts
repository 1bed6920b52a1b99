import { goodsRoutes } from '../commerce/goods'
import { stallCatalogue } from '../stall/catalogue'

goodsRoutes('boothGoodsMaster', stallCatalogue)
