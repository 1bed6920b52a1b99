/*
 * Lists, adds, renames, reorders and deletes the categories of a shop, with the catalogue saying
 * which tables and rules apply. Anyone may list them; the routes that change something pass
 * `checkManager` first, through `shopFor` for a new category and through `find` for an existing
 * one. Order rests on `place`, by which `categoriesOf` sorts, while clients see and send positions
 * counted from 0. Deleting relies on the shop having a default category to take in the goods.
 */
import type { GrouponGoodsType } from '../../src/api/grouponGoodsType'
import type { Fen } from '../../src/utils/money'
import { anyone, figure, ok, orNone, pageOrAll, refuse, Refusal, route, signedIn, text, whole, type Db } from '../core'
import {
  categoriesOf,
  checkManager,
  goodsOf,
  lastPlace,
  shopFor,
  shopIdIn,
  type Catalogue,
  type CategoryRow,
  type SignedInCall,
} from './catalogue'
import { removeGoods } from './goodsRules'

/** Every shop has one: the goods of a deleted category need somewhere to go. */
export const defaultCategory = { name: '默认分类', isDefault: 1, place: 0 }

/** Declares the answers about the categories of one kind of shop. Stores call some of them otherwise. */
export function categoryRoutes(
  family: `${string}GoodsType`,
  catalogue: Catalogue,
  { select = 'select', add = 'add' } = {},
) {
  // The id is looked up among the categories of all shops, so the right is checked against the
  // shop that the row itself names, not one from the body.
  function find(call: SignedInCall, id: unknown) {
    const row = call.db(catalogue.categories).find(id)
    if (!row) throw new Refusal('分类不存在')
    checkManager(call, catalogue, row.shopId)
    return row
  }

  // A name need only be unique within its shop. `self` is the category being renamed: without it,
  // saving an unchanged name would be refused as taken.
  function nameFor({ db }: SignedInCall, shopId: number, value: unknown, self?: CategoryRow) {
    const name = text(value, { name: '分类名称', most: 10 })
    const isTaken = categoriesOf(db, catalogue, shopId).some((row) => row !== self && row.name === name)
    if (isTaken) throw new Refusal('分类名称已存在')
    return name
  }
  /** By how much the goods of a box are dearer than their average, all together. */
  const adjustmentIn = (db: Db, id: number, averagePrice: Fen) =>
    db(catalogue.goods)
      .filter((goods) => goods.categoryId === id)
      .reduce((sum, { price = averagePrice }) => sum + price - averagePrice, 0) / 100
  const average = orNone((value) => figure(value, { name: '均价', decimals: 2, most: 99999.99 }))

  route(`${family}/${select}`, anyone, ({ db, body }) => {
    const shopId = body[catalogue.shopField]
    const rows = categoriesOf(db, catalogue, shopId)
    // With an average of 1000 fen and goods at 1200, at 900 and without a price, `adjustPrice` is
    // (200 - 100 + 0) / 100 = 1 yuan. `index` is taken from the full list, so it stays right on
    // later pages.
    return ok<GrouponGoodsType[]>(
      pageOrAll(
        rows.map(({ id, name, isDefault, averagePrice }) => ({
          ...(averagePrice !== undefined && { adjustPrice: adjustmentIn(db, id, averagePrice) }),
          id,
          ...shopIdIn(catalogue, shopId),
          name,
          isDefault,
          index: rows.findIndex((row) => row.id === id),
          averagePrice: averagePrice === undefined ? undefined : averagePrice / 100,
        })),
        body,
      ),
    )
  })

  route(`${family}/${add}`, signedIn, (call) => {
    const shopId = shopFor(call, catalogue)
    const others = categoriesOf(call.db, catalogue, shopId)
    // A shop that has a default category gets no second one here, whatever the body asks. Places 0
    // and 3 give the new one 4.
    call.db(catalogue.categories).add({
      shopId,
      name: nameFor(call, shopId, call.body.name),
      isDefault: call.body.isDefault && !others.some(({ isDefault }) => isDefault) ? 1 : 0,
      averagePrice: average(call.body.averagePrice ?? null),
      place: lastPlace(others),
    })
    return ok(null, '添加成功')
  })

  route(`${family}/update`, signedIn, (call) => {
    const row = find(call, call.body.id)
    const { name, averagePrice } = call.body
    if (name !== undefined) row.name = nameFor(call, row.shopId, name, row)
    if (averagePrice !== undefined) row.averagePrice = average(averagePrice)
    return ok(null, '修改成功')
  })

  route(`${family}/updateIndex`, signedIn, (call) => {
    const row = find(call, call.body.id)
    const rows = categoriesOf(call.db, catalogue, row.shopId)
    const others = rows.filter((one) => one !== row)
    // The row is already out of `others`, so its length is a valid position: the end. Places 0, 3,
    // 7 for A, B, C with C sent to 1 become A 0, C 1, B 2, which also closes gaps.
    others.splice(whole(call.body.index, { name: '位置', most: others.length }), 0, row)
    for (const [place, one] of others.entries()) one.place = place
    return ok()
  })

  route(`${family}/delete/:id`, signedIn, (call) => {
    const row = find(call, call.params.id)
    if (row.isDefault) return refuse('默认分类不能删除')
    const goodsInside = goodsOf(call.db, catalogue, row.shopId).filter(({ categoryId }) => categoryId === row.id)
    // A goods of a box means nothing without the others: it goes with them.
    if (row.averagePrice !== undefined) {
      // Asked of all goods before the first is removed, so a refusal leaves the box whole.
      if (goodsInside.some(({ id }) => catalogue.isOrdered?.(call.db, id))) return refuse('分盒里还有订单，不能删除')
      for (const goods of goodsInside) removeGoods(call.db, catalogue, goods)
      call.db(catalogue.categories).remove(row.id)
      return ok(null, '删除成功')
    }
    const heir = categoriesOf(call.db, catalogue, row.shopId).find(({ isDefault }) => isDefault)!
    for (const goods of goodsInside) {
      goods.categoryId = heir.id
      // Worked out anew for each goods, since each move raises the highest place: after 9 come 10
      // and 11. They keep their order and share no place.
      goods.place = lastPlace(goodsOf(call.db, catalogue, row.shopId))
    }
    // Last, so that no goods is left naming a category that is gone.
    call.db(catalogue.categories).remove(row.id)
    return ok(null, '删除成功')
  })
}
