import { specificationRoutes } from '../commerce/specifications'
import { storeCatalogue } from '../personalStore/catalogue'

specificationRoutes('personalStoreGoodsSpec', storeCatalogue)
