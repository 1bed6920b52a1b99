import { randomInt } from 'node:crypto'
import type { Clock } from './clock'
import { Refusal } from './answer'

const codeLife = 5 * 60_000
const pause = 60_000
const guesses = 5

/** Text messages with one-time codes. Nobody receives them here: they are printed, and tests read `last`. */
export function createSms(clock: Clock, print: (line: string) => void) {
  const sent = new Map<string, { code: string; at: number; wrong: number; used: boolean }>()
  return {
    send(phone: string) {
      const before = sent.get(phone)
      if (before && !before.used && clock.now() - before.at < pause) throw new Refusal('验证码发送过于频繁，请稍后再试')
      const code = String(randomInt(1_000_000)).padStart(6, '0')
      sent.set(phone, { code, at: clock.now(), wrong: 0, used: false })
      print(`短信 ${phone}: ${code}`)
    },
    /** A code is good once, for five minutes and a few guesses. */
    use(phone: string, code: unknown) {
      const message = sent.get(phone)
      if (!message || message.used || message.wrong >= guesses || clock.now() - message.at >= codeLife) {
        throw new Refusal('验证码已失效，请重新获取')
      }
      if (message.code !== String(code)) {
        message.wrong++
        throw new Refusal('验证码错误')
      }
      message.used = true
    },
    last: (phone: string) => sent.get(phone)?.code,
    /** The newest first. */
    latest: (count: number) =>
      [...sent]
        .map(([phone, { code, at }]) => ({ phone, code, at }))
        .sort((a, b) => b.at - a.at)
        .slice(0, count),
  }
}

export type Sms = ReturnType<typeof createSms>
