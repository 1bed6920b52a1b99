import { shelf } from '../../src/utils/codes'
import { boundTo, goodsFor, specificationsOf } from '../commerce/catalogue'
import { ok, refuse, route, signedIn } from '../core'
import { groupCatalogue } from '../groupBuy/catalogue'

route('grouponGoodsBundling/add', signedIn, (call) => {
  const { db, body } = call
  const main = goodsFor(call, groupCatalogue, body.masterGoodsId)
  const bound = goodsFor(call, groupCatalogue, body.bundlingGoodsId)
  const sells = [main, bound].every((row) => !row.gift && !specificationsOf(db, groupCatalogue, row.id).length)
  if (main === bound) return refuse('不能关联自身')
  if (!sells) return refuse('赠品和多规格商品不能捆绑')
  if (main.boundTo !== undefined) return refuse('被捆商品不可设置捆物')
  if (boundTo(db, groupCatalogue, main.id).length) return refuse('该商品已有捆绑商品')
  if (bound.boundTo !== undefined || boundTo(db, groupCatalogue, bound.id).length) return refuse('所选商品已被捆绑')
  if (bound.required) return refuse('必选商品不能被捆绑')
  if (bound.shopId !== main.shopId || bound.categoryId !== main.categoryId) return refuse('只能捆绑同一分类的商品')
  if (bound.status !== shelf.onSale) return refuse('请关联已上架产品')
  bound.boundTo = main.id
  bound.status = main.status
  return ok(null, '绑定成功')
})

route('grouponGoodsBundling/oneKeyDeleteBundling/:id', signedIn, (call) => {
  const main = goodsFor(call, groupCatalogue, call.params.id)
  // They line up behind the goods that they were sold with.
  for (const [index, row] of boundTo(call.db, groupCatalogue, main.id).entries()) {
    row.boundTo = undefined
    row.place = main.place + (index + 1) / 100
  }
  return ok(null, '解绑成功')
})
