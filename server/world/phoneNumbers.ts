import { cleanPhone, isPhone, phoneRegions } from '../../src/utils/phoneNumber'
import { Refusal, type Db } from '../core'
import { accounts, personByPhone } from './accounts'
import type { Person } from './people'

/** Where a text message for a number goes. */
const receiverFor = (phone: string, phoneCode: string) => (phoneCode === '86' ? phone : phoneCode + phone)

export const receiverOf = (db: Db, { id, phone }: Person) =>
  receiverFor(phone, db(accounts).find(id)?.phoneCode ?? '86')

interface PhoneNumber {
  phone: string
  phoneCode: string
}

/** A number has one form, whether it was typed with the 0 that Taiwan puts before it or without. */
export function readPhone({ phone, phoneCode = '86' }: Record<string, unknown>) {
  const code = String(phoneCode)
  const region = phoneRegions.find((known) => known.code === `+${code}`)
  const typed = String(phone ?? '')
  if (!region || !isPhone(typed, region)) throw new Refusal('手机号格式错误')
  const number = cleanPhone(typed).replace(/^0/, '')
  return { phone: number, phoneCode: code, receiver: receiverFor(number, code) }
}

export function isSomebodyElses(db: Db, user: Person, { phone, phoneCode }: PhoneNumber) {
  const owner = personByPhone(db, phone, phoneCode)
  return Boolean(owner) && owner !== user
}

export function refuseTaken(db: Db, user: Person, number: PhoneNumber) {
  if (isSomebodyElses(db, user, number)) throw new Refusal('该手机号已绑定其他账号')
}

export function setPhone(db: Db, user: Person, { phone, phoneCode }: PhoneNumber) {
  user.phone = phone
  db(accounts).find(user.id)!.phoneCode = phoneCode
}
