import type { Id } from '@/utils/sameId'
import { post } from './client'

/** Where somebody wants their parcels. */
export interface ReceiveAddress {
  id: Id
  person: string
  phone: string
  /** Codes and names of the region tree. Where a region has none below it, it stands for those levels too. */
  provinceCode: string
  provinceName: string
  cityCode: string
  cityName: string
  districtCode: string
  districtName: string
  /** Street and door. */
  addressDetail: string
  /** 1 for the one that orders start with, 0 otherwise. */
  isDefault: number
}

export type AddressForm = Omit<ReceiveAddress, 'id'> & { id?: Id }

export const selectReceiveAddress = () => post<ReceiveAddress[]>('receiveAddress/select', { page: 1, size: 999 })
export const addReceiveAddress = (address: AddressForm) => post('receiveAddress/add', address)
export const updateReceiveAddress = (address: AddressForm) => post('receiveAddress/update', address)
export const deleteReceiveAddress = (ids: Id[]) => post('receiveAddress/delete', ids)
