import type { ReceiveAddress } from '@/api/receiveAddress'
import type { Id } from './sameId'

/** What an order, a dispatch or a parcel keeps of an address: changing the address later moves none of them. */
export interface AddressCopy {
  addressId: Id
  receivePerson: string
  receivePhone: string
  /** Province, city and district in one. */
  receiveAddress: string
  receiveAddressDetail: string
}

/** What stands on a parcel. */
export type Receiver = Partial<Record<Exclude<keyof AddressCopy, 'addressId'>, string | null>>

/** In one line, for the clipboard. Servers leave out parts that nobody has filled in, or send null. */
export const receiverText = ({ receivePerson, receivePhone, receiveAddress, receiveAddressDetail }: Receiver) =>
  [receivePerson, receivePhone, [receiveAddress, receiveAddressDetail].join('')].filter(Boolean).join(' ')

type Regions = Omit<ReceiveAddress, 'id' | 'person' | 'phone' | 'addressDetail' | 'isDefault'>

/** The names of its regions, each once: 上海市 has no cities below it and stands for all three levels. */
export const regionNames = (address: Regions) => {
  const { provinceCode, provinceName, cityCode, cityName, districtCode, districtName } = address
  return [provinceName, cityCode !== provinceCode && cityName, districtCode !== cityCode && districtName].filter(
    Boolean,
  ) as string[]
}

export const addressCopy = (address: ReceiveAddress): AddressCopy => ({
  addressId: address.id,
  receivePerson: address.person,
  receivePhone: address.phone,
  receiveAddress: regionNames(address).join(''),
  receiveAddressDetail: address.addressDetail,
})
