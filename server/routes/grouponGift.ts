import { GroupAdminPermission } from '../../src/utils/codes'
import type { GrouponGift } from '../../src/api/grouponGift'
import { anyone, ok, refuse, route, sameId, signedIn, whole, type Id } from '../core'
import { groupGoods } from '../groupBuy/catalogue'
import { groupGifts } from '../groupBuy/gifts'
import { groupBuyFor } from '../groupBuy/helpers'

route('grouponGift/select', anyone, ({ body, db }) =>
  ok<GrouponGift[]>(
    db(groupGifts)
      .filter((gift) => sameId(gift.grouponId, body.grouponId as Id))
      .flatMap(({ goodsId, giftCondition }) => {
        const goods = db(groupGoods).find(goodsId)
        return goods ? [{ id: goodsId, filePath: goods.filePath, goodsName: goods.name, giftCondition }] : []
      }),
  ),
)

route('grouponGift/add', signedIn, (call) => {
  const { db, body } = call
  const groupBuy = groupBuyFor(call, body.grouponId, GroupAdminPermission.settings)
  const goods = db(groupGoods).find(body.goodsId)
  if (goods?.shopId !== groupBuy.id || !goods.gift) return refuse('请选择商品')
  const giftCondition = whole(body.giftCondition, { name: '赠送金额', most: 99999 })
  for (const { id } of db(groupGifts).filter((gift) => gift.grouponId === groupBuy.id)) db(groupGifts).remove(id)
  db(groupGifts).add({ grouponId: groupBuy.id, goodsId: goods.id, giftCondition })
  return ok(null, '保存成功')
})

route('grouponGift/clear/:id', signedIn, (call) => {
  const groupBuy = groupBuyFor(call, call.params.id, GroupAdminPermission.settings)
  for (const { id } of call.db(groupGifts).filter((gift) => gift.grouponId === groupBuy.id)) {
    call.db(groupGifts).remove(id)
  }
  return ok()
})
