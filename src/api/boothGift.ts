import type { Id } from '@/utils/sameId'
import { post } from './client'

/** What a stall gives with orders from an amount on. */
export interface BoothGift {
  /** The rule's own. */
  id: Id
  boothId: Id
  goodsId: Id
  filePath: string
  /** Whole yuan. */
  giftCondition: number
}

export const selectBoothGift = (query: { boothId: Id }) => post<BoothGift[]>('boothGift/select', query)
/** Leaves the rules before it standing. */
export const addBoothGift = (gift: Pick<BoothGift, 'boothId' | 'goodsId' | 'giftCondition'>) =>
  post('boothGift/add', gift)
export const clearBoothGift = (boothId: Id) => post('boothGift/clear', undefined, [boothId])
