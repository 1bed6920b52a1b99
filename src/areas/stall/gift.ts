import { addBoothGift, clearBoothGift, selectBoothGift, type BoothGift } from '@/api/boothGift'
import type { BoothGoods } from '@/api/boothGoodsMaster'
import { quietly } from '@/api/quietly'
import type { GiftRuleSettings } from '@/commerce/settings/giftRule'
import { toastInTurn } from '@/platform/messages'
import { openPage } from '@/platform/page'
import { sameId, type Id } from '@/utils/sameId'

/** A new rule would stand beside the old one: that goes first, and comes back when the new one has not arrived. */
async function replaceGift(boothId: Id, goodsId: Id, giftCondition: number) {
  const old = (await selectBoothGift({ boothId })).data ?? []
  try {
    await clearBoothGift(boothId)
    return await addBoothGift({ boothId, goodsId, giftCondition })
  } catch (error) {
    await restore(boothId, old).catch(() => toastInTurn('满赠可能已失效，请重新设置'))
    throw error
  }
}

async function restore(boothId: Id, old: BoothGift[]) {
  if (!old.length) return
  const { data } = await quietly(() => selectBoothGift({ boothId }))
  if (data?.length) return
  for (const { goodsId, giftCondition } of old) {
    await quietly(() => addBoothGift({ boothId, goodsId, giftCondition }))
  }
}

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
