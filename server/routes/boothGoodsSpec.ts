import { specificationRoutes } from '../commerce/specifications'
import { stallCatalogue } from '../stall/catalogue'

specificationRoutes('boothGoodsSpec', stallCatalogue)
