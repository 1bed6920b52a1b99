import { addBoothGift, clearBoothGift, selectBoothGift, type BoothGift } from '@/api/boothGift'
import type { BoothGoods } from '@/api/boothGoodsMaster'
import type { GiftRuleSettings } from '@/commerce/settings/giftRule'
import { openPage } from '@/platform/page'
import { sameId, type Id } from '@/utils/sameId'

/** A new rule would stand beside the old one: that goes first, and comes back when the new one is refused. */
async function replaceGift(boothId: Id, goodsId: Id, giftCondition: number) {
  const old = (await selectBoothGift({ boothId })).data ?? []
  await clearBoothGift(boothId)
  try {
    return await addBoothGift({ boothId, goodsId, giftCondition })
  } catch (error) {
    for (const rule of old) await putBack(rule).catch(() => undefined)
    throw error
  }
}
const putBack = ({ boothId, goodsId, giftCondition }: BoothGift) => addBoothGift({ boothId, goodsId, giftCondition })

export const stallGift: GiftRuleSettings = {
  async select(boothId) {
    const answer = await selectBoothGift({ boothId })
    return { ...answer, data: (answer.data ?? []).map(({ goodsId, ...rule }) => ({ ...rule, id: goodsId })) }
  },
  set: replaceGift,
  clear: clearBoothGift,
  event: 'StallSelectGift',
  openPicker: (stallId) => openPage('/pages/StallSettings/GiftItems', { stallId }),
  isForeign: (goods, stallId) => !sameId((goods as BoothGoods).boothId, stallId),
}
