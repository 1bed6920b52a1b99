import type { ChatPlace } from '../chat/rules'
import { copyCatalogue, removeCatalogue } from '../commerce/goodsRules'
import { checkPayee } from '../commerce/listingForm'
import { openShopChat } from '../commerce/shopChat'
import { Refusal, type Db, type Town } from '../core'
import { wholeSecond } from '../core/time'
import type { Person } from '../world/people'
import { groupCatalogue } from './catalogue'
import { groupCollects } from './collects'
import { checkComplete, checkEndAhead } from './grouponForm'
import { groupBuys, type GroupBuyRow } from './groupBuys'
import { adminsOf, groupHelpers } from './staff'
import { groupOrders } from './orders'
import { settleGroupBuy } from './settleGroupBuy'
import { groupShop } from './shop'

/** One that opens at once has its opening now: buyers see it, and whoever comes first has some minutes from then on. */
export const openingFrom = (startTime: number | undefined, now: number) => Math.max(startTime ?? 0, wholeSecond(now))

/** Opens a draft to everybody. */
export function publish(place: ChatPlace, leader: Person, groupBuy: GroupBuyRow) {
  const now = place.clock.now()
  checkComplete(groupBuy)
  checkEndAhead(groupBuy, now)
  checkPayee(leader, groupBuy)
  if (groupBuy.payType && !groupBuy.payPercent) throw new Refusal('请输入固定比例')

  groupBuy.published = true
  groupBuy.startTime = openingFrom(groupBuy.startTime, now)
  settleGroupBuy(groupBuy, now)
  if (groupBuy.groupChat && !groupBuy.groupChatId) {
    const shop = { ...groupBuy, name: groupBuy.title }
    groupBuy.groupChatId = openShopChat(place, leader, shop, adminsOf(place.db, groupBuy.id))
  }
}

/** The form of a draft refuses what is over, and an end without an opening. */
const ifAhead = (time: number | undefined, now: number) => (time && time > now ? time : undefined)

/** A draft with everything that can be sold again; orders, helpers and the chat stay with the old one. */
export function copyGroupBuy(town: Town, { id, ...groupBuy }: GroupBuyRow) {
  const now = town.clock.now()
  const startTime = ifAhead(groupBuy.startTime, now)
  const copy = town.db(groupBuys).add({
    ...groupBuy,
    startTime,
    endTime: startTime && groupBuy.endTime,
    files: [...groupBuy.files],
    tagIds: [...groupBuy.tagIds],
    published: false,
    status: 0,
    progress: undefined,
    groupChatId: undefined,
    hasGathered: undefined,
  })
  copyCatalogue(town, groupCatalogue, id, copy.id)
  return copy
}

/** Whoever has ordered there keeps their orders, and those still tell where they come from. */
export function removeGroupBuy(db: Db, groupBuy: GroupBuyRow) {
  const { id } = groupBuy
  removeCatalogue(db, groupShop, id)
  for (const collect of db(groupCollects).filter((row) => row.grouponId === id)) db(groupCollects).remove(collect.id)
  for (const helper of db(groupHelpers).filter((row) => row.grouponId === id)) db(groupHelpers).remove(helper.id)
  if (db(groupOrders).filter((order) => order.grouponId === id).length) {
    Object.assign(groupBuy, { published: false, isRemoved: true })
  } else db(groupBuys).remove(id)
}
