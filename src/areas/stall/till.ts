import { confirmBoothOrder, validateBuyBoothOrder } from '@/api/boothOrder'
import type { Till } from '@/commerce/cart/useTill'

export const stallTill: Till = {
  page: '/pages/StallConfirmOrder/index',
  async confirm(stallId, lineIds) {
    const mayBuy = (await validateBuyBoothOrder(stallId)).data
    return mayBuy ? (await confirmBoothOrder(lineIds, stallId)).data : undefined
  },
}
