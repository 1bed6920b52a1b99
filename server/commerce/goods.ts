/*
 * Answers for the goods of a shop: listing, reading, creating, editing, copying, moving, deleting,
 * and putting on or off sale. Routes that name a goods by id go through `goodsFor`, which settles
 * overdue orders, finds the row and refuses whoever may not manage its shop; a new goods goes
 * through `shopFor` instead. The handlers mainly decide what is refused and in which order the
 * helpers run, since several of those work on the same row one after another.
 */
import { goodsMove, shelf } from '../../src/utils/codes'
import type { GrouponGoods } from '../../src/api/grouponGoodsMaster'
import { anyone, ok, page, readFields, refuse, route, sameId, signedIn, whole, type Call } from '../core'
import { batchChanges } from './batch'
import {
  categoriesOf,
  goodsFor,
  goodsOf,
  isOnSale,
  movePlace,
  shopFor,
  specificationsOf,
  type Catalogue,
  type GoodsRow,
} from './catalogue'
import { sheetRoutes } from './goodsSheet'
import { goodsRecord } from './goodsRecord'
import {
  bundleOf,
  checkLimits,
  copyGoods,
  endGift,
  endUnpriced,
  goodsReaders,
  moveToCategory,
  neighboursOf,
  newGoods,
  putOnSale,
  removeGoods,
  takeOffSale,
} from './goodsRules'
import { setStock } from './stock'

/**
 * Compared with the finished record, as some of these are not fields of a row. A filter that is
 * missing or null is compared with the record's own value and so lets everything pass; the loose
 * `==` lets the text "1" match the number 1.
 */
const filters = ['gift', 'required', 'systemDisable', 'isSpec', 'isBundlingMaster', 'isBundlingBundling'] as const

/** Declares the answers about the goods of one kind of shop. Stores call the one that reads a goods otherwise. */
export function goodsRoutes(family: `${string}GoodsMaster`, catalogue: Catalogue, { read = 'getOne' } = {}) {
  sheetRoutes(family, catalogue)

  /** Buyers see what they can buy; who runs the shop sees all of it. */
  function listed(call: Call, isWanted: (row: GoodsRow) => boolean) {
    const { db, user, body } = call
    // Before any row is read, since ending unpaid orders can change the stock that is listed.
    catalogue.settle(call)
    const manages = catalogue.manages(db, body[catalogue.shopField], user)
    const rows = goodsOf(db, catalogue, body[catalogue.shopField])
      .filter((row) => manages || isOnSale(row))
      .filter((row) => !body.status || row.status === Number(body.status))
      .filter((row) => !body.typeId || sameId(row.categoryId, body.typeId as number))
      .filter(isWanted)
      .map((row) => goodsRecord(db, catalogue, row, !manages))
      .filter((row) => filters.every((field) => (body[field] ?? row[field]) == row[field]))
    // Cut into pages only after all filters, so a page is not left short by rows that were
    // dropped.
    return ok<GrouponGoods[]>(page(rows, body))
  }

  // Goods bound to a main goods are left out here and included in `selectAll`. Being signed in
  // alone shows nobody more: goods that are not on sale still need `manages`.
  route(`${family}/select`, anyone, (call) => listed(call, (row) => row.boundTo === undefined))
  route(`${family}/selectAll`, signedIn, (call) => listed(call, () => true))

  route(`${family}/${read}/:id`, signedIn, (call) =>
    ok<GrouponGoods>(goodsRecord(call.db, catalogue, goodsFor(call, catalogue, call.params.id))),
  )

  route(`${family}/perAdd`, signedIn, (call) => {
    const shopId = shopFor(call, catalogue)
    // Sought among this shop's categories only, so the id of another shop's category is refused.
    const category = categoriesOf(call.db, catalogue, shopId).find(({ id }) => id === Number(call.body.typeId))
    if (!category) return refuse('分类不存在')
    const rows = goodsOf(call.db, catalogue, shopId)
    // In a box the new goods starts at the average price; elsewhere `averagePrice` is undefined
    // and the goods starts without one.
    const row = call
      .db(catalogue.goods)
      .add(newGoods(rows, { shopId, categoryId: category.id, price: category.averagePrice }))
    return ok<GrouponGoods>(goodsRecord(call.db, catalogue, row))
  })

  route(`${family}/update`, signedIn, (call) => {
    const { db, body } = call
    const goods = goodsFor(call, catalogue, body.id)
    // `residue` is kept out of `changes`, so that `Object.assign` below can't write it past
    // `setStock`.
    const { residue, ...changes } = readFields(body, goodsReaders(catalogue))
    // Each specification is sold by itself.
    if (specificationsOf(db, catalogue, goods.id).length) changes.initialQuantity = changes.limitQuantity = undefined
    // A trial copy: the checks see the row as it would become, with old values where the body
    // names none, and a refusal by them leaves the stored goods untouched.
    const changed = { ...goods, ...changes }
    if (changed.gift && specificationsOf(db, catalogue, goods.id).length) return refuse('多规格商品不能设为赠品')
    // Asked only of goods on sale; one off the shelf may be saved half filled in.
    if (goods.status === shelf.onSale && !changed.name) return refuse('请输入商品名称')
    if (goods.status === shelf.onSale && !changed.filePath) return refuse('请上传商品主图')
    checkLimits(changed)
    if (body.typeId) moveToCategory(db, catalogue, goods, body.typeId)
    // First: a shop's sample rule is made from the gift that it still has.
    if (!changed.gift) endGift(db, catalogue, goods)
    Object.assign(goods, changes)
    // After the assignment, because it is handed only the row and must find the new price there.
    endUnpriced(db, catalogue, goods)
    setStock(goods, residue, body)
    return ok(null, '保存成功')
  })

  route(`${family}/copy/:id`, signedIn, (call) => {
    const goods = goodsFor(call, catalogue, call.params.id)
    if (goods.systemDisable) return refuse('违规商品不能复制')
    return ok<GrouponGoods>(goodsRecord(call.db, catalogue, copyGoods(call.db, catalogue, goods)))
  })

  route(`${family}/delete/:id`, signedIn, (call) => {
    const goods = goodsFor(call, catalogue, call.params.id)
    if (goods.status === shelf.onSale) return refuse('需要下架商品后才可以进行操作')
    // A catalogue without `isOrdered` never refuses here.
    if (catalogue.isOrdered?.(call.db, goods.id)) return refuse('该商品还有未完成的订单，不能删除')
    removeGoods(call.db, catalogue, goods)
    return ok(null, '删除成功')
  })

  route(`${family}/move/:direction`, signedIn, (call) => {
    const goods = goodsFor(call, catalogue, call.body.id)
    const direction = whole(call.params.direction, { name: '方向', most: 3 })
    // Turns the number back into its name. The `!` counts on `goodsMove` having a name for each
    // number that `whole` lets through.
    const to = (Object.keys(goodsMove) as (keyof typeof goodsMove)[]).find((name) => goodsMove[name] === direction)!
    // The list must be in order and hold the goods itself: for a missing row `indexOf` gives -1,
    // and "down" would swap it with the first. A move to the top takes the first place less one,
    // so places may fall below zero.
    movePlace(neighboursOf(call.db, catalogue, goods), goods, to)
    return ok()
  })

  route(`${family}/addUp/:id`, signedIn, (call) => {
    putOnSale(call.db, catalogue, goodsFor(call, catalogue, call.params.id))
    return ok(null, '上架成功')
  })
  route(`${family}/addDown/:id`, signedIn, (call) => {
    takeOffSale(call.db, catalogue, goodsFor(call, catalogue, call.params.id))
    return ok(null, '下架成功')
  })
  // Changes nothing: the answer is true when `bundleOf` gives exactly one row.
  route(`${family}/canAddDown/:id`, signedIn, (call) =>
    ok<boolean>(bundleOf(call.db, catalogue, goodsFor(call, catalogue, call.params.id)).length === 1),
  )

  route(`${family}/batchUpdate`, signedIn, (call) => {
    // Called for its refusal alone. With an empty batch no `goodsFor` runs, and this is then the
    // only check of rights.
    shopFor(call, catalogue)
    // All rows are fetched before the first is changed, so one bad id stops the batch while
    // nothing has been written.
    const rows = rowsOf(call, catalogue)
    for (const [row, change] of batchChanges(call.db, catalogue, rows, call.body)) Object.assign(row, change)
    return ok(null, '修改成功')
  })
}

/** The goods that a batch names; one that is not of its shop refuses them all. */
export function rowsOf(call: Call<string, typeof signedIn>, catalogue: Catalogue) {
  // Anything but a list counts as an empty batch, not as an error.
  const ids = Array.isArray(call.body.ids) ? call.body.ids : []
  return ids.map((id) => goodsFor(call, catalogue, id))
}
