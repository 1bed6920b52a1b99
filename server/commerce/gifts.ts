import { GroupAdminPermission } from '../../src/utils/codes'
import type { Fen } from '../../src/utils/money'
import { anyone, ok, refuse, route, sameId, signedIn, whole, type Db, type Id } from '../core'
import type { Table } from '../core/table'
import type { Person } from '../world/people'
import { isOnSale, type Catalogue, type GoodsRow } from './catalogue'

/** What a shop gives with orders from an amount on. */
export interface GiftRow {
  id: number
  shopId: number
  goodsId: number
  /** Whole yuan. */
  giftCondition: number
}

interface GiftSettings {
  catalogue: Catalogue & { gifts: Table<GiftRow> }
  /** The shop, for those who may change its settings. */
  shopFor: (call: { db: Db; user: Person }, id: unknown, right: number) => { id: number }
  record: (gift: GiftRow, goods: GoodsRow) => object
  /** A new rule leaves the old ones standing. */
  appends?: boolean
}

export const giftsOf = (db: Db, { gifts }: Catalogue, shopId: unknown) =>
  gifts ? db(gifts).filter((gift) => sameId(gift.shopId, shopId as Id)) : []

/** How a shop's record says whether it gives anything. */
export const giftTypeOf = (db: Db, catalogue: Catalogue, shopId: number) =>
  Number(giftsOf(db, catalogue, shopId).length > 0)

function clearGifts(db: Db, catalogue: Catalogue, shopId: number) {
  for (const { id } of giftsOf(db, catalogue, shopId)) db(catalogue.gifts!).remove(id)
}

/** What comes along with an order for nothing, while it is on sale and there is any of it. */
export function giftFor(db: Db, catalogue: Catalogue, shopId: number, total: Fen) {
  const [rule] = giftsOf(db, catalogue, shopId)
  const goods = rule && db(catalogue.goods).find(rule.goodsId)
  return goods?.residue && isOnSale(goods) && total >= rule!.giftCondition * 100 ? goods : undefined
}

/** Declares the answers about the presents of one kind of shop. */
export function giftRoutes(family: `${string}Gift`, { catalogue, shopFor, record, appends }: GiftSettings) {
  route(`${family}/select`, anyone, ({ body, db }) =>
    ok<object[]>(
      giftsOf(db, catalogue, body[catalogue.shopField]).flatMap((gift) => {
        const goods = db(catalogue.goods).find(gift.goodsId)
        return goods ? [record(gift, goods)] : []
      }),
    ),
  )

  route(`${family}/add`, signedIn, (call) => {
    const { db, body } = call
    const { id: shopId } = shopFor(call, body[catalogue.shopField], GroupAdminPermission.settings)
    const goods = db(catalogue.goods).find(body.goodsId)
    if (goods?.shopId !== shopId || !goods.gift) return refuse('请选择商品')
    const giftCondition = whole(body.giftCondition, { name: '赠送金额', most: 99999 })
    if (!appends) clearGifts(db, catalogue, shopId)
    db(catalogue.gifts).add({ shopId, goodsId: goods.id, giftCondition })
    return ok(null, '保存成功')
  })

  route(`${family}/clear/:id`, signedIn, (call) => {
    clearGifts(call.db, catalogue, shopFor(call, call.params.id, GroupAdminPermission.settings).id)
    return ok()
  })
}
