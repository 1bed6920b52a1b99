import { templateRoute } from '../commerce/goodsSheet'

templateRoute('boothGoodsMaster')
