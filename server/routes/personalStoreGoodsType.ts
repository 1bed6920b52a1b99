import { categoryRoutes } from '../commerce/categories'
import { storeCatalogue } from '../personalStore/catalogue'

categoryRoutes('personalStoreGoodsType', storeCatalogue, { select: 'selectForStore', add: 'insert' })
