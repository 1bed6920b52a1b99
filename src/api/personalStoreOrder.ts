import type { Id } from '@/utils/sameId'
import { post } from './client'

/** What a store's customer would get for lines of the cart. */
export const confirmPersonalStoreOrder = (items: { originId: Id; ids: Id[] }) =>
  post('personalStoreOrder/confirm', items)
/** Offers it to whoever gets the answered record first. */
export const startTransferOrderPersonalStoreOrder = (id: Id) =>
  post<Id>('personalStoreOrder/startTransferOrder', undefined, [id])

/** What buyers have paid to a store. */
export interface PersonalStoreOrderFigures {
  orderUserNum: number
  /** Yuan. */
  totalAmount: number
  orderNum: number
}

export const selectStatisticDataPersonalStoreOrder = (storeId: Id) =>
  post<PersonalStoreOrderFigures>('personalStoreOrder/selectStatisticData', { storeId })
