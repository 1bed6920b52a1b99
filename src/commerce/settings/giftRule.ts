import type { ApiResponse } from '@/api/request'
import type { Id } from '@/utils/sameId'

/** Goods that are given away, as far as the rule knows them. */
export interface GiftGoods {
  id: Id
  filePath?: string
  name?: string
}

export interface GiftRule extends GiftGoods {
  /** Whole yuan from which on it is given. */
  giftCondition: number
}

export interface GiftRuleSettings {
  select: (shopId: Id) => Promise<ApiResponse<GiftRule[]>>
  set: (shopId: Id, goodsId: Id, giftCondition: number) => Promise<ApiResponse>
  clear: (shopId: Id) => Promise<ApiResponse>
  /** The app-wide event by which the picker hands over what was chosen. */
  event: 'selectGift' | 'StallSelectGift'
  openPicker: (shopId: Id) => Promise<unknown>
  /** Whether what the event brings belongs to another shop. */
  isForeign?: (goods: object, shopId: Id) => boolean
}
