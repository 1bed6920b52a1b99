import { post } from './client'
import type { LogisticsInfo } from './grouponDeliveryOrder'

/** A carrier that uses numbers like the one asked about; its code is the same as in the list of carriers. */
export interface CarrierMatch {
  name: string
  comCode: string
}

export const getAllCompaniesLogistics = (logisticsNo: string) =>
  post<CarrierMatch[]>('logistics/getAllCompanies', undefined, [logisticsNo])
/** Where a parcel has been, newest first. */
export const selectLogisticsInfoLogistics = (logisticsNo: string) =>
  post<LogisticsInfo[]>('logistics/selectLogisticsInfo', { logisticsNo })
