import { remind } from '../chat/notifyAbout'
import type { ChatPlace } from '../chat/rules'

/** What buyers hear of money that is still to come. */
export const unpaidWords = '还没有付款，请及时支付'
export const restDueWords = '有新的尾款待支付'

/** Says what a reminder says, however lately one did: things have changed since. Those that follow soon repeat nothing. */
export function tellBeforeReminders<Place extends ChatPlace, Order extends object>(
  tell: (place: Place, order: Order, content: string) => void,
  ...news: [place: Place, order: Order, content: string]
) {
  tell(...news)
  remind(() => undefined, ...news)
}
