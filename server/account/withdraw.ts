import { sumOf, toFen, type Fen } from '../../src/utils/money'
import { tradeNumber } from '../commerce/payments'
import { Refusal, text, type Call } from '../core'
import { dayOf } from '../core/time'
import { isSomebodyElses } from '../world/phoneNumbers'
import { balanceOf } from './wallets'
import { alipay, hasFailed, payoutTime, reviewTime, withdrawals } from './withdrawals'

const mostAtOnce = toFen(200)
const mostADay = toFen(2000)

/** Payouts go to accounts with a mainland number. */
export function readIdentity(value: unknown) {
  const phone = String(value ?? '')
  if (!/^1\d{10}$/.test(phone)) throw new Refusal('请输入正确的手机号')
  return phone
}

function readAmount(value: unknown): Fen {
  const typed = text(value, { name: '提现金额' })
  const amount = /^\d*\.?\d{0,2}$/.test(typed) ? toFen(typed) : 0
  if (!amount) throw new Refusal('提现金额格式错误')
  if (amount > mostAtOnce) throw new Refusal(`单笔最多提现${mostAtOnce / 100}元`)
  return amount
}

/** The code comes last: a refused amount must not spend it. */
export function withdraw(call: Call, { type, amount: asked, identity, authCode }: Record<string, unknown>) {
  const { db, clock, sms } = call
  const user = call.user!
  const now = clock.now()
  if (Number(type) !== alipay) throw new Refusal('暂不支持该提现方式')
  const amount = readAmount(asked)
  const today = db(withdrawals).filter(
    (row) => row.userId === user.id && dayOf(row.appliedAt) === dayOf(now) && !hasFailed(row, now),
  )
  const left = mostADay - sumOf(today, (row) => row.amount)
  if (amount > left) throw new Refusal(`每日累计最多提现${mostADay / 100}元，今天还可提现${left / 100}元`)
  if (amount > balanceOf(call, user)) throw new Refusal('提现金额不能超过可提现金额')
  const phone = readIdentity(identity)
  sms.use('提现', phone, authCode)
  const times = { appliedAt: now, reviewedAt: now + reviewTime, paidAt: now + payoutTime }
  // Money goes to its owner's own name alone; the code only proves that the payee's phone is at hand. Nobody here knows
  // the names at Alipay, so a number counts as somebody else's when they are signed up with it. Whoever connects a real
  // payout has the provider compare the payee's name with the one that was verified.
  const refusal = isSomebodyElses(db, user, { phone, phoneCode: '86' }) ? '收款账户与实名信息不一致' : undefined
  const row = db(withdrawals).add({ userId: user.id, amount, orderNo: '', ...times, refusal })
  row.orderNo = tradeNumber(now, row.id)
}
