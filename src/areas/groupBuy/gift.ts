import { computed } from 'vue'
import { addGrouponGift, clearGrouponGift, selectGrouponGift } from '@/api/grouponGift'
import { selectGrouponGoodsMaster } from '@/api/grouponGoodsMaster'
import { quietly } from '@/api/quietly'
import type { GiftRuleSettings } from '@/commerce/settings/giftRule'
import { useRetriedRecord } from '@/composables/useRetriedRecord'
import { openPage } from '@/platform/page'
import { shelf } from '@/utils/codes'
import type { Id } from '@/utils/sameId'

export const groupGift: GiftRuleSettings = {
  select: (grouponId) => selectGrouponGift({ grouponId }),
  set: (grouponId, goodsId, giftCondition) => addGrouponGift({ grouponId, goodsId, giftCondition }),
  clear: clearGrouponGift,
  event: 'selectGift',
  openPicker: (grouponId) => openPage('/pages/GroupSetting/GiftItems', { grouponId }),
}

/** The platform alone says which goods are gifts: most group-buys have none. Without an answer there may be some. */
export function useMayHaveGifts(grouponId: Id) {
  const query = { grouponId, status: shelf.onSale, gift: 1, page: 1, size: 1 } as const
  const { data: hasGifts, state } = quietly(() =>
    useRetriedRecord(async () => ({ data: Boolean((await selectGrouponGoodsMaster(query)).data?.length) })),
  )
  return computed(() => hasGifts.value ?? state.value === 'failed')
}
