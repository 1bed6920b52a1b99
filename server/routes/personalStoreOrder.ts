import type { PersonalStoreOrderFigures } from '../../src/api/personalStoreOrder'
import { checkLines } from '../commerce/lineRules'
import { chosenLines, costOf, proposals } from '../commerce/proposals'
import { ok, refuse, route, signedIn } from '../core'
import { helpedStore } from '../personalStore/helpers'
import { storeShop } from '../personalStore/shop'

/** What its buyer would get, before anything is ordered. */
route('personalStoreOrder/confirm', signedIn, (call) => {
  const { db, user, body } = call
  const [chosen] = chosenLines(db, user, storeShop, body.ids)
  const shop = chosen && storeShop.about(call, chosen.shopId)
  if (chosen?.shopId !== Number(body.originId) || !shop) return refuse('请选择商品')
  if (!shop.isOpen) return refuse(`「${shop.name}」没有营业`)
  checkLines(db, storeShop.catalogue, chosen.lines)
  const { id } = db(proposals).add({ ...chosen, userId: user.id, originType: storeShop.originType })
  return ok<object>({ id, storeName: shop.name, remark: '', totalPrice: costOf(chosen.lines) / 100 })
})

/** Nobody can order at a store yet. */
route('personalStoreOrder/selectStatisticData', signedIn, (call) => {
  helpedStore(call, call.body.storeId)
  return ok<PersonalStoreOrderFigures>({ orderUserNum: 0, totalAmount: 0, orderNum: 0 })
})
