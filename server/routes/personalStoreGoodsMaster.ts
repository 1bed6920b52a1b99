import { templateRoute } from '../commerce/goodsSheet'

templateRoute('personalStoreGoodsMaster')
