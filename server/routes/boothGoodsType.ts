import { categoryRoutes } from '../commerce/categories'
import { stallCatalogue } from '../stall/catalogue'

categoryRoutes('boothGoodsType', stallCatalogue)
