import { collection, realNameState } from '../../src/utils/codes'
import { settleRealName } from '../account/realNames'
import { memberOf, openGroup, type ChatPlace } from '../chat/rules'
import { boundTo, categoriesOf, goodsOf } from '../commerce/catalogue'
import { copyGoods, removeGoods } from '../commerce/goodsRules'
import { Refusal, type Db, type Town } from '../core'
import { people, type Person } from '../world/people'
import { groupCatalogue, groupCategories } from './catalogue'
import { groupGifts } from './gifts'
import { checkComplete } from './grouponForm'
import { groupBuys, type GroupBuyRow } from './groupBuys'
import { adminsOf, groupHelpers } from './helpers'
import { settleGroupBuy } from './settleGroupBuy'

export function checkVerified({ user, ...town }: Town & { user: Person }) {
  settleRealName(town, user)
  if (user.certifyStatus !== realNameState.verified) throw new Refusal('请先完成实名认证')
}

/** Opens a draft to everybody. */
export function publish(place: ChatPlace, leader: Person, groupBuy: GroupBuyRow) {
  const now = place.clock.now()
  checkComplete(groupBuy)
  if (groupBuy.endTime && groupBuy.endTime <= now) throw new Refusal('截团日期已过，请重新修改')
  if (groupBuy.paymentType === undefined || groupBuy.paymentType === null) throw new Refusal('请选择收款方式')
  if (groupBuy.paymentType === collection.ownCodes) {
    if (!leader.adult) throw new Refusal('未成年人不能使用个人收款')
    if (!groupBuy.payTypeOne && !groupBuy.payTypeTwo) throw new Refusal('请至少上传一张收款码')
  }
  if (groupBuy.payType && !groupBuy.payPercent) throw new Refusal('请输入固定比例')

  groupBuy.published = true
  settleGroupBuy(groupBuy, now)
  if (groupBuy.groupChat && !groupBuy.groupChatId) openChat(place, leader, groupBuy)
}

/** The group-buy's admins keep order in its chat, too. */
function openChat(place: ChatPlace, leader: Person, groupBuy: GroupBuyRow) {
  const admins = adminsOf(place.db, groupBuy.id).flatMap(({ userId }) => place.db(people).find(userId) ?? [])
  const group = { groupName: groupBuy.title, groupAvatarUrl: groupBuy.files[0] ?? '', notice: groupBuy.notice }
  groupBuy.groupChatId = openGroup(place, leader, group, admins).id
  for (const { id } of admins) memberOf(place, groupBuy.groupChatId, id)!.memberRole = 1
}

/** A draft with everything that can be sold again; orders, helpers and the chat stay with the old one. */
export function copyGroupBuy(db: Db, { id, ...groupBuy }: GroupBuyRow) {
  const copy = db(groupBuys).add({
    ...groupBuy,
    files: [...groupBuy.files],
    tagIds: [...groupBuy.tagIds],
    published: false,
    status: 0,
    progress: 0,
    groupChatId: undefined,
  })
  const newIds = new Map<number, number>()
  for (const { id: categoryId, ...category } of categoriesOf(db, groupCatalogue, id)) {
    newIds.set(categoryId, db(groupCategories).add({ ...category, shopId: copy.id }).id)
  }
  const goods = goodsOf(db, groupCatalogue, id)
  const copies = new Map(
    goods.map((row) => {
      const change = { shopId: copy.id, categoryId: newIds.get(row.categoryId)!, place: row.place }
      return [row.id, copyGoods(db, groupCatalogue, row, change)]
    }),
  )
  for (const main of goods) {
    for (const bound of boundTo(db, groupCatalogue, main.id)) copies.get(bound.id)!.boundTo = copies.get(main.id)!.id
  }
  for (const gift of db(groupGifts).filter((row) => row.grouponId === id)) {
    const { giftCondition } = gift
    db(groupGifts).add({ grouponId: copy.id, goodsId: copies.get(gift.goodsId)!.id, giftCondition })
  }
  return copy
}

export function removeGroupBuy(db: Db, { id }: GroupBuyRow) {
  for (const goods of goodsOf(db, groupCatalogue, id)) removeGoods(db, groupCatalogue, goods)
  for (const category of categoriesOf(db, groupCatalogue, id)) db(groupCategories).remove(category.id)
  for (const gift of db(groupGifts).filter((row) => row.grouponId === id)) db(groupGifts).remove(gift.id)
  for (const helper of db(groupHelpers).filter((row) => row.grouponId === id)) db(groupHelpers).remove(helper.id)
  db(groupBuys).remove(id)
}
