import { addressCopy, type AddressCopy } from '../../src/utils/addressCopy'
import { addressesOf, ownAddress } from '../account/addresses'
import type { Db, Id } from '../core'
import type { Person } from '../world/people'
import { sendsTo, type PostageTemplateRow } from './freight'

/** The copy of an address that a parcel or an order keeps: what happens to the address changes nothing about them. */
export interface Receiver extends Omit<AddressCopy, 'addressId'> {
  addressId?: Id
  /** By which its freight is counted. */
  provinceCode: string
}

const nobody: Receiver = {
  addressId: undefined,
  receivePerson: '',
  receivePhone: '',
  receiveAddress: '',
  receiveAddressDetail: '',
  provinceCode: '',
}

export function sentTo(db: Db, user: Person, id: unknown): Receiver {
  if (!id) return nobody
  const address = ownAddress(db, user, id)
  return { ...addressCopy(address), provinceCode: address.provinceCode }
}

/** With which address somebody starts: their default one if anything is sent there. */
export function usualAddress(db: Db, user: Person, template: PostageTemplateRow | undefined) {
  const deliverable = addressesOf(db, user).filter(({ provinceCode }) => sendsTo(template, provinceCode))
  return deliverable.find(({ isDefault }) => isDefault) ?? deliverable[0]
}
