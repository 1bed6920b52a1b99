import { specificationRoutes } from '../commerce/specifications'
import { storeCatalogue } from '../store/catalogue'

specificationRoutes('personalStoreGoodsSpec', storeCatalogue)
