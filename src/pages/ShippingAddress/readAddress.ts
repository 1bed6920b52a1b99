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

/** Digits alone, as people type them or paste "+86 138 0013 8000" from their contacts. */
export const phoneDigits = (typed: string) =>
  typed
    .replace(/\D/g, '')
    .replace(/^86(?=1\d{10}$)/, '')
    .slice(0, 11)
