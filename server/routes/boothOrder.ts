import { chosenLines, costOf, proposals } from '../commerce/proposals'
import { ok, refuse, route, signedIn } from '../core'
import { stallShop } from '../stall/shop'
import { stalls } from '../stall/stalls'

route('boothOrder/validateBuy/:id', signedIn, (call) => {
  const shop = stallShop.about(call, Number(call.params.id))
  return shop?.isOpen ? ok<boolean>(true) : refuse('摊位还没有开摊')
})

/** What its buyer would get, before anything is ordered. */
route('boothOrder/confirm/:id', signedIn, ({ db, user, params, sent }) => {
  const [chosen] = chosenLines(db, user, stallShop, sent)
  if (chosen?.shopId !== Number(params.id)) return refuse('请选择商品')
  const { id } = db(proposals).add({ ...chosen, userId: user.id, originType: stallShop.originType })
  const { title, paymentType } = db(stalls).find(chosen.shopId)!
  return ok<object>({
    ...{ id, boothName: title, paymentType, remark: '', totalAmount: costOf(chosen.lines) / 100 },
    boothOrderGoodsDto: chosen.lines.map((line) => ({
      ...{ id: line.cartId, goodsName: line.name, specName: line.specName, goodsFilePath: line.filePath },
      ...{ price: line.price / 100, quantity: line.quantity, gift: 0 },
    })),
  })
})
