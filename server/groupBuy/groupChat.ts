import { groupBuyState } from '../../src/utils/codes'
import type { ChatPlace } from '../chat/rules'
import { joinShopChat } from '../commerce/shopChat'
import { groupBuys, type GroupBuyRow } from './groupBuys'
import { groupOrders, isLive, settleOrders } from './orders'
import { settleGroupBuy } from './settleGroupBuy'

/** When its leader wants the buyers in its chat. */
const joining = { withOrder: 1, onceClosed: 2 } as const

const hasClosed = ({ clock }: ChatPlace, groupBuy: GroupBuyRow) =>
  settleGroupBuy(groupBuy, clock.now()).status === groupBuyState.closed

/** Somebody has an order there from now on. */
export function joinGroupChat(place: ChatPlace, groupBuy: GroupBuyRow, userId: number) {
  const { groupChat, groupChatId } = groupBuy
  const isTime = groupChat === joining.withOrder || (groupChat === joining.onceClosed && hasClosed(place, groupBuy))
  if (isTime) joinShopChat(place, groupChatId, userId)
}

/**
 * Brings the buyers of what has closed into its chat, once: they may leave it again. No timer does it: whoever looks at
 * their chats or writes in one lets the clock do it first.
 */
export function settleGroupChats(place: ChatPlace) {
  const { db } = place
  const waiting = db(groupBuys).filter(({ groupChat, hasGathered }) => groupChat === joining.onceClosed && !hasGathered)
  for (const groupBuy of waiting) {
    if (!hasClosed(place, groupBuy)) continue
    groupBuy.hasGathered = true
    settleOrders(place)
    const orders = db(groupOrders).filter((order) => order.grouponId === groupBuy.id && isLive(order))
    for (const { userId } of orders) joinShopChat(place, groupBuy.groupChatId, userId)
  }
}
