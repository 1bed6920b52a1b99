import { categoryRoutes } from '../commerce/categories'
import { storeCatalogue } from '../store/catalogue'

categoryRoutes('personalStoreGoodsType', storeCatalogue, { select: 'selectForStore', add: 'insert' })
