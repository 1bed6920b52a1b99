import { categoryRoutes } from '../commerce/categories'
import { groupCatalogue } from '../groupBuy/catalogue'

categoryRoutes('grouponGoodsType', groupCatalogue)
