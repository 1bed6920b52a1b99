import { addGrouponGift, clearGrouponGift, selectGrouponGift } from '@/api/grouponGift'
import { selectGrouponGoodsMaster } from '@/api/grouponGoodsMaster'
import { quietly } from '@/api/quietly'
import type { GiftRuleSettings } from '@/commerce/settings/giftRule'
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
export const mayHaveGifts = (grouponId: Id) =>
  quietly(() => selectGrouponGoodsMaster({ grouponId, status: shelf.onSale, gift: 1, page: 1, size: 1 })).then(
    ({ data }) => Boolean(data?.length),
    () => true,
  )
