import { addGrouponGift, clearGrouponGift, selectGrouponGift } from '@/api/grouponGift'
import type { GiftRuleSettings } from '@/commerce/settings/giftRule'
import { openPage } from '@/platform/page'

export const groupGift: GiftRuleSettings = {
  select: (grouponId) => selectGrouponGift({ grouponId }),
  set: (grouponId, goodsId, giftCondition) => addGrouponGift({ grouponId, goodsId, giftCondition }),
  clear: clearGrouponGift,
  event: 'selectGift',
  openPicker: (grouponId) => openPage('/pages/GroupSetting/GiftItems', { grouponId }),
}
