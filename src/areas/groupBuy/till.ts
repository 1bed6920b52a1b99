import { confirmGrouponOrder } from '@/api/grouponOrder'
import type { Till } from '@/commerce/cart/useTill'
import type { PagePath } from '@/platform/page'
import type { Id } from '@/utils/sameId'

const page: PagePath = '/pages/OrderSettlement/index'

/** From one group-buy. What is ordered there counts for whoever shared it. */
export const groupTill = (shareId: string): Till => ({
  page,
  confirm: async (originId, ids) =>
    (await confirmGrouponOrder({ originId, originType: 0, ids, shareId: shareId || null })).data,
})

/** From the cart, where several group-buys are settled together. */
export const jointTill = {
  page,
  confirm: async (ids: Id[]) => (await confirmGrouponOrder({ originType: 0, ids })).data,
}
