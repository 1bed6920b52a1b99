import type { GrouponOrder } from '@/api/grouponOrder'
import type { CartCard } from '@/api/shoppingCart'
import { shopKind } from '@/utils/codes'
import type { Call, Trade } from './settleTrade'

/** From the shelf of a group-buy to an unpaid order; whoever hears nothing orders once more. */
export async function orderGoods(call: Call, groupBuyId: number, goodsId: number, quantity: number) {
  const originType = shopKind.groupBuy
  await call(`shoppingCart/add/${groupBuyId}/${originType}`, [{ goodsId, quantity }])
  const cart = await call<CartCard[]>('shoppingCart/select', { originType, originId: groupBuyId })
  const lines = cart.flatMap((card) => card.groupListDto.flatMap((batch) => batch.shoppingCartDto))
  const proposed = await call<GrouponOrder[]>('grouponOrder/confirm', { originType, ids: lines.map(({ id }) => id) })
  const create = () => call<Trade>('grouponOrder/create', proposed)
  return create().catch(create)
}
