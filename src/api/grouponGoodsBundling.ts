import type { Id } from '@/utils/sameId'
import { post } from './client'

export const addGrouponGoodsBundling = (bundle: { masterGoodsId: Id; bundlingGoodsId: Id }) =>
  post('grouponGoodsBundling/add', bundle)
/** Releases all goods that are bound to the main one. */
export const oneKeyDeleteBundlingGrouponGoodsBundling = (masterGoodsId: Id) =>
  post('grouponGoodsBundling/oneKeyDeleteBundling', undefined, [masterGoodsId])
