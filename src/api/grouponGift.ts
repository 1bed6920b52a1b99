import type { Id } from '@/utils/sameId'
import { post } from './client'

/** What is given with orders from an amount on. */
export interface GrouponGift {
  /** The goods' id. */
  id: Id
  filePath: string
  goodsName: string
  /** Whole yuan. */
  giftCondition: number
}

export const selectGrouponGift = (query: { grouponId: Id }) => post<GrouponGift[]>('grouponGift/select', query)
/** Takes the place of the gift before. */
export const addGrouponGift = (gift: { grouponId: Id; goodsId: Id; giftCondition: number }) =>
  post('grouponGift/add', gift)
export const clearGrouponGift = (grouponId: Id) => post('grouponGift/clear', undefined, [grouponId])
