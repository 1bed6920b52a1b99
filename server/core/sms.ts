import { randomInt } from 'node:crypto'
import type { Clock } from './clock'
import { Refusal } from './answer'

const codeLife = 5 * 60_000
const pause = 60_000
const guesses = 5

/**
 * So long a login's code is good again: the answer to its first use may have been lost, and the app waits half a minute
 * for it. A second login does no harm, a second payout would.
 */
const repeatable = 60_000

/** What a code is for. The message says it, so that nobody gives away a login for a payout. */
type Purpose = '登录' | '绑定手机号' | '身份验证' | '更换手机号' | '提现'

interface Message {
  purpose: Purpose
  phone: string
  code: string
  at: number
  wrong: number
  usedAt?: number
}

/** Text messages with one-time codes. Nobody receives them here: they are printed, and tests read `last`. */
export function createSms(clock: Clock, print: (line: string) => void) {
  /** The oldest first. */
  const sent = new Map<string, Message>()
  const key = (purpose: Purpose, phone: string) => `${purpose} ${phone}`
  const newestFirst = () => [...sent.values()].reverse()
  function isGood({ purpose, at, usedAt }: Message) {
    if (usedAt === undefined) return clock.now() - at < codeLife
    return purpose === '登录' && clock.now() - usedAt < repeatable
  }
  return {
    send(purpose: Purpose, phone: string) {
      const before = sent.get(key(purpose, phone))
      if (before && before.usedAt === undefined && clock.now() - before.at < pause)
        throw new Refusal('验证码发送过于频繁，请稍后再试')
      const code = String(randomInt(1_000_000)).padStart(6, '0')
      sent.delete(key(purpose, phone))
      sent.set(key(purpose, phone), { purpose, phone, code, at: clock.now(), wrong: 0 })
      print(`短信 ${phone}: ${code}（${purpose}）`)
    },
    /** A code is good once and for one purpose, for five minutes and a few guesses; a login's for a moment longer. */
    use(purpose: Purpose, phone: string, code: unknown) {
      const message = sent.get(key(purpose, phone))
      if (!message || message.wrong >= guesses || !isGood(message)) {
        throw new Refusal('验证码已失效，请重新获取')
      }
      if (message.code !== String(code)) {
        message.wrong++
        throw new Refusal('验证码错误')
      }
      message.usedAt ??= clock.now()
    },
    last: (phone: string) => newestFirst().find((message) => message.phone === phone)?.code,
    latest: (count: number) => newestFirst().slice(0, count),
  }
}
