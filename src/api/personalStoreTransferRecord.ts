import type { PaymentData } from '@/utils/payment'
import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PageQuery } from './paging'
import type { PersonalStoreOrder } from './personalStoreOrder'

/** A store's order on its way from its buyer to somebody else. */
export interface PersonalStoreTransferRecord {
  /** In a store's list the backend puts what `audit` takes here, and not what opens the order to whoever has it. */
  id: Id
  /** A value of `storeTransferState`. */
  status: number
  /** Without address, phone, vouchers and private marks. */
  transferOrder: PersonalStoreOrder
  /** Whose order it is. */
  orderUserId: Id
  createTime: string
}

export const selectPersonalStoreTransferRecord = (query: PageQuery & { storeId: Id; status: number }) =>
  post<PersonalStoreTransferRecord[]>('personalStoreTransferRecord/select', query)
export const selectPersonalStoreTransferRecordById = (id: Id) =>
  post<PersonalStoreTransferRecord | null>('personalStoreTransferRecord/select', undefined, [id])
/** `result` 1 approves, 4 refuses. */
export const auditPersonalStoreTransferRecord = (id: Id, result: 1 | 4) =>
  post('personalStoreTransferRecord/audit', undefined, [id, result])
export const cancelTransferOrderPersonalStoreTransferRecord = (id: Id) =>
  post('personalStoreTransferRecord/cancelTransferOrder', undefined, [id])
/** `payType`: the provider's, or 4 where the seller collects by own codes. */
export const receiveTransferOrderPersonalStoreTransferRecord = (id: Id, payType: number) =>
  post<PaymentData>('personalStoreTransferRecord/receiveTransferOrder', undefined, [id, payType])
