import type { AddressForm } from '@/api/receiveAddress'
import { parseJson } from '@/platform/http'

const blank: AddressForm = {
  person: '',
  phone: '',
  addressDetail: '',
  isDefault: 0,
  provinceCode: '',
  provinceName: '',
  cityCode: '',
  cityName: '',
  districtCode: '',
  districtName: '',
}

/** The form for an address that a page's query carries; a blank one without it. */
export function readAddress(data = ''): AddressForm {
  const address = parseJson(data) ?? {}
  return { ...blank, ...Object.fromEntries(Object.entries(address).filter(([, value]) => value !== null)) }
}
