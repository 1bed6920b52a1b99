import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PageQuery } from './paging'

/** Answers true when the user may order at the stall now. */
export const validateBuyBoothOrder = (boothId: Id) => post<boolean>('boothOrder/validateBuy', undefined, [boothId])
export const confirmBoothOrder = (cartItemIds: Id[], boothId: Id) => post('boothOrder/confirm', cartItemIds, [boothId])
export const handlerPayErrorBoothOrder = (payment: { orderNo: string; id?: Id }) =>
  post('boothOrder/handlerPayError', payment)
export const selectBoothOrder = (query: PageQuery & { status?: number; boothId?: Id }) =>
  post<unknown[]>('boothOrder/select', query)
export const cancelBoothOrder = (id: Id) => post('boothOrder/cancel', undefined, [id])
export const finishBoothOrder = (id: Id) => post('boothOrder/finish', undefined, [id])
export const passQueueBoothOrder = (id: Id) => post('boothOrder/passQueue', undefined, [id])
/** Takes the record read from the order's code. */
export const verifyBoothOrder = (payload: object) => post('boothOrder/verify', payload)
/** `markContent` is the JSON text of the marks. */
export const updateMarkBoothOrder = (mark: { id: Id; markContent: string; boothId: Id }) =>
  post('boothOrder/updateMark', mark)
export const reminderConfirmBoothOrder = (id: Id) => post('boothOrder/reminderConfirm', undefined, [id])
export const reminderPayBoothOrder = (id: Id) => post('boothOrder/reminderPay', undefined, [id])
export const updateOrderStatusBoothOrder = (change: { status: number; ids: Id[] }) =>
  post('boothOrder/updateOrderStatus', change)
