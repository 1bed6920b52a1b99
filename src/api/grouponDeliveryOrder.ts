import type { Id } from '@/utils/sameId'
import { post } from './client'

export const remindUserConfirmGrouponDeliveryOrder = (id: Id) =>
  post('grouponDeliveryOrder/remindUserConfirm', undefined, [id])
export const remindGrouponOwnerGrouponDeliveryOrder = (id: Id) =>
  post('grouponDeliveryOrder/remindGrouponOwner', undefined, [id])
export const confirmReceivedGrouponDeliveryOrder = (id: Id) =>
  post('grouponDeliveryOrder/confirmReceived', undefined, [id])
