import type { Id } from '@/utils/sameId'
import { post } from './client'

export const selectBoothGift = (query: { boothId: Id }) => post('boothGift/select', query)
export const addBoothGift = (gift: { boothId: Id; goodsId: Id; giftCondition: number | string }) =>
  post('boothGift/add', gift)
export const clearBoothGift = (boothId: Id) => post('boothGift/clear', undefined, [boothId])
