import { confirmPersonalStoreOrder } from '@/api/personalStoreOrder'
import type { Till } from '@/commerce/cart/useTill'

export const storeTill: Till = {
  page: '/pages/StoreSettlement/index',
  confirm: async (originId, ids) => (await confirmPersonalStoreOrder({ originId, originType: 0, ids })).data,
}
