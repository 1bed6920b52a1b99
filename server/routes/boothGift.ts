import type { BoothGift } from '../../src/api/boothGift'
import { giftRoutes } from '../commerce/gifts'
import { stallCatalogue } from '../stall/catalogue'
import { stallFor } from '../stall/staff'

giftRoutes('boothGift', {
  catalogue: stallCatalogue,
  shopFor: stallFor,
  record: ({ id, shopId, goodsId, giftCondition }, { filePath }): BoothGift => ({
    id,
    boothId: shopId,
    goodsId,
    giftCondition,
    filePath,
  }),
  appends: true,
})
