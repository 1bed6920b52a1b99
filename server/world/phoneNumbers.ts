import { Refusal, type Db } from '../core'
import { accounts, personByPhone } from './accounts'
import type { Person } from './people'

const numberRules: Record<string, RegExp> = {
  86: /^1[3-9]\d{9}$/,
  852: /^[4-9]\d{7}$/,
  853: /^6\d{7}$/,
  886: /^0?9\d{8}$/,
}

/** Where a text message for a number goes. */
const receiverFor = (phone: string, phoneCode: string) => (phoneCode === '86' ? phone : phoneCode + phone)

export const receiverOf = (db: Db, { id, phone }: Person) =>
  receiverFor(phone, db(accounts).find(id)?.phoneCode ?? '86')

export function readPhone({ phone, phoneCode = '86' }: Record<string, unknown>) {
  const code = String(phoneCode)
  const number = String(phone ?? '')
  if (!numberRules[code]?.test(number)) throw new Refusal('手机号格式错误')
  return { phone: number, phoneCode: code, receiver: receiverFor(number, code) }
}

export function refuseTaken(db: Db, phone: string) {
  if (personByPhone(db, phone)) throw new Refusal('该手机号已绑定其他账号')
}
