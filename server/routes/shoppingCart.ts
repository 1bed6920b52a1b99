import type { CartCard } from '../../src/api/shoppingCart'
import {
  addToCart,
  cartCards,
  changeQuantities,
  changeSpecification,
  removeFromCart,
  type ShopState,
} from '../commerce/cart'
import { ok, page, Refusal, route, signedIn, signedInAnyAccount } from '../core'
import { groupShop } from '../groupBuy/shop'
import { storeShop } from '../store/shop'
import { stallShop } from '../stall/shop'

const shops = [groupShop, stallShop, storeShop]

function shopsOf(originType: unknown) {
  const kind = shops.find((one) => one.originType === Number(originType ?? NaN))
  if (!kind) throw new Refusal('商品来源格式错误')
  return kind
}

const hour = 3600_000
const succeeding = 1
const closing = 2

/** By the list's `orderType`. */
const isListed = (shop: ShopState | undefined, orderType: number, now: number) => {
  if (orderType === succeeding) return Boolean(shop?.isOpen && (shop.progress ?? 0) >= 80)
  if (orderType === closing) return Boolean(shop?.isOpen && shop.endTime && shop.endTime - now <= 24 * hour)
  return true
}

// Every page of a shop asks for it.
route('shoppingCart/select', signedInAnyAccount, (call) => {
  const { originType, originId, orderType } = call.body
  const now = call.clock.now()
  const cards = cartCards(call, call.user, shopsOf(originType), originId)
    .filter(({ shop }) => isListed(shop, Number(orderType), now))
    .map(({ card }) => card)
  return ok<CartCard[]>(page(cards, call.body))
})

route('shoppingCart/add/:originId/:originType', signedIn, ({ db, user, params, sent }) => {
  addToCart(db, user, shopsOf(params.originType), Number(params.originId), sent)
  return ok(null, '加购成功')
})

route('shoppingCart/update/:originId/:originType', signedIn, ({ db, user, params, sent }) => {
  changeQuantities(db, user, shopsOf(params.originType), params.originId, sent)
  return ok()
})

route('shoppingCart/updateSpec/:originId/:originType', signedIn, ({ db, user, params, body }) => {
  changeSpecification(db, user, shopsOf(params.originType), params.originId, body)
  return ok()
})

route('shoppingCart/delete', signedIn, ({ db, user, body }) => {
  removeFromCart(db, user, shopsOf(body.originType), body)
  return ok(null, '删除成功')
})
