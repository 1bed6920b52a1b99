import { asHtml } from '../../src/utils/asHtml'
import type { ChatPlace } from './rules'
import { notifyUser } from './systemMessages'

/**
 * What a message is about, with the codes by which the app opens the record: for who takes part in it, and for who runs
 * it, in the back office. Those of a society lead nowhere.
 */
const subjects = {
  groupOrder: { messageOrigin: 0, member: 'A2', seller: 'B6' },
  dispatch: { messageOrigin: 0, member: 'D9', seller: 'B3' },
  groupBuy: { messageOrigin: 0, member: 'A4', seller: 'A3' },
  stall: { messageOrigin: 1, member: 'C3', seller: 'C2' },
  stallOrder: { messageOrigin: 1, member: 'C4', seller: 'C5' },
  stallHandover: { messageOrigin: 1, member: 'C6', seller: 'C5' },
  stallReceipt: { messageOrigin: 1, member: 'C7', seller: 'C5' },
  society: { messageOrigin: 2, member: 'C8', seller: 'C9' },
  giveaway: { messageOrigin: 3, member: 'D8', seller: 'D7' },
  storeOrder: { messageOrigin: 7, member: 'Y2', seller: 'Y1' },
} as const

const reminderPause = 10 * 60_000
/** When a record's reminders were last passed on. */
const reminded = new WeakMap<object, Map<string, number>>()

/** Passes a reminder on, by one of the areas' `tell…`. Sent again soon after, it tells nobody anything new. */
export function remind<More extends [place: ChatPlace, record: object, content: string, ...unknown[]]>(
  tell: (...news: More) => void,
  ...news: More
) {
  const [{ clock }, record, content] = news
  const times = reminded.get(record) ?? new Map<string, number>()
  if (clock.now() - (times.get(content) ?? -Infinity) < reminderPause) return
  reminded.set(record, times.set(content, clock.now()))
  tell(...news)
}

/** Says what a reminder says, however lately one did: things have changed since. Those that follow soon repeat nothing. */
export const remindAnew: typeof remind = (tell, ...news) => {
  const [, record, content] = news
  reminded.get(record)?.delete(content)
  remind(tell, ...news)
}

/**
 * Tells somebody what the other side did. Without an `id` the message has no link: they may not see the record. Members
 * get a notification of it. Who runs a shop would get hundreds.
 */
export const notifyAbout = (
  place: ChatPlace,
  subject: keyof typeof subjects,
  id: number | undefined,
  to: { userId: number; side: 'member' | 'seller' },
  content: string,
) =>
  notifyUser(place, to.userId, to.side === 'member' ? 'system_notice' : 'system_message', {
    messageOrigin: subjects[subject].messageOrigin,
    title: subjects[subject][to.side],
    content: asHtml(content),
    extraData: { id, IsPersonal: to.side === 'member' ? 0 : 1 },
  })
