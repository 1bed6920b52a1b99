import { plainDigits } from './plainSigns'

export interface PhoneRegion {
  code: string
  label: string
  valid: RegExp
}

const mainland = { code: '+86', label: '中国大陆 +86', valid: /^1[3-9]\d{9}$/ }

/** Where a number may come from, be it to sign in or to change it: the first is chosen at the start. */
export const phoneRegions: PhoneRegion[] = [
  mainland,
  { code: '+852', label: '中国香港 +852', valid: /^[4-9]\d{7}$/ },
  { code: '+853', label: '中国澳门 +853', valid: /^6\d{7}$/ },
  { code: '+886', label: '中国台湾 +886', valid: /^0?9\d{8}$/ },
]

/** The longest of them. */
export const phoneLength = 11

/** What a field takes of "+86 138 0013 8000", as people paste it from their contacts. */
export const phoneDigits = (typed: string) => plainDigits(typed).replace(/^86(?=1\d{10}$)/, '')

/** The fields that every call with a number carries. */
export const phoneRecord = (phone: string, region: PhoneRegion) => ({
  phone,
  phoneCode: region.code.slice(1),
})

export const cleanPhone = (typed: string) => typed.replace(/[\s-]/g, '')

export const isPhone = (typed: string, region: PhoneRegion = mainland) => region.valid.test(cleanPhone(typed))

export const isSmsCode = (typed: string) => /^\d{6}$/.test(typed)
