import { sheetRoutes } from '../commerce/goodsSheet'
import { storeCatalogue } from '../personalStore/catalogue'

sheetRoutes('personalStoreGoodsMaster', storeCatalogue)
