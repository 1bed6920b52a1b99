import type { GrouponGift } from '../../src/api/grouponGift'
import { giftRoutes } from '../commerce/gifts'
import { groupCatalogue } from '../groupBuy/catalogue'
import { groupBuyFor } from '../groupBuy/staff'

giftRoutes('grouponGift', {
  catalogue: groupCatalogue,
  shopFor: groupBuyFor,
  record: ({ giftCondition }, { id, filePath, name }): GrouponGift => ({
    id,
    filePath,
    goodsName: name,
    giftCondition,
  }),
})
