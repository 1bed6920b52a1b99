import type { Id } from '@/utils/sameId'
import { post } from './client'

/** Turns chosen cart items into an order draft; `shareId` credits the sharer through whom the buyer came. */
export const confirmGrouponOrder = (items: { originType: 0; ids: Id[]; originId?: Id; shareId?: Id }) =>
  post('grouponOrder/confirm', items)
/** `markContent` is the JSON text of the marks. */
export const updateMarkGrouponOrder = (mark: { id: Id; markContent: string; grouponId: Id }) =>
  post('grouponOrder/updateMark', mark)
export const batchInsertMarkContentGrouponOrder = (mark: { grouponId: Id; ids: Id[]; markContent: string }) =>
  post('grouponOrder/batchInsertMarkContent', mark)
export const cancelGrouponOrder = (id: Id) => post('grouponOrder/cancel', undefined, [id])
export const getOneGrouponOrder = (id: Id) => post('grouponOrder/getOne', undefined, [id])
export const remindGrouponOwnerGrouponOrder = (id: Id) => post('grouponOrder/remindGrouponOwner', undefined, [id])
export const updateOrderStatusGrouponOrder = (change: { ids: Id[]; status: number }) =>
  post('grouponOrder/updateOrderStatus', change)
