import type { GrouponGoodsSpec } from '../../src/api/grouponGoodsSpec'
import { anyone, ok, page, readFields, refuse, Refusal, route, signedIn, type Call } from '../core'
import { specificationChanges } from './batch'
import {
  boundTo,
  goodsFor,
  lastPlace,
  movePlace,
  specificationsOf,
  type Catalogue,
  type SignedInCall,
  type SpecificationRow,
} from './catalogue'
import { endGift, endUnpriced, piecesReaders, takeOffSale } from './goodsRules'
import { setStock } from './stock'
import { grams } from './weight'

/** Declares the answers about the specifications of one kind of shop's goods. */
export function specificationRoutes(family: `${string}GoodsSpec`, catalogue: Catalogue) {
  const record = ({ db }: Pick<Call, 'db'>, row: SpecificationRow): GrouponGoodsSpec => ({
    id: row.id,
    masterId: row.goodsId,
    name: row.name,
    filePath: row.filePath,
    masterFilePath: db(catalogue.goods).find(row.goodsId)?.filePath,
    price: row.price === undefined ? null : row.price / 100,
    residue: row.residue,
    stockAsRead: row.residue,
    total: row.residue + row.sold,
    weight: grams(row.weight) ?? null,
    freeze: row.freeze,
  })

  function find(call: SignedInCall, id: unknown) {
    const row = call.db(catalogue.specifications).find(id)
    if (!row) throw new Refusal('规格不存在')
    goodsFor(call, catalogue, row.goodsId)
    return row
  }

  route(`${family}/select`, anyone, (call) => {
    catalogue.settle(call)
    const goods = call.db(catalogue.goods).find(call.body.masterId)
    if (!goods) return refuse('商品不存在')
    const manages = catalogue.manages(call.db, goods.shopId, call.user)
    const rows = specificationsOf(call.db, catalogue, goods.id).filter((row) => manages || row.price !== undefined)
    return ok<GrouponGoodsSpec[]>(page(rows, call.body).map((row) => record(call, row)))
  })

  /**
   * Whoever sells in specifications sells each of them on its own terms: bundle and limits of the goods end, and so does
   * the gift where its seller has made it one: what it was worth is no price yet.
   */
  route(`${family}/preAdd`, signedIn, (call) => {
    const { db } = call
    const goods = goodsFor(call, catalogue, call.body.masterId)
    const isFixedGift = goods.gift && !catalogue.hasGiftFlag
    if (isFixedGift || goods.boundTo !== undefined) return refuse('赠品和被捆商品不能设置规格')
    const others = specificationsOf(db, catalogue, goods.id)
    for (const bound of boundTo(db, catalogue, goods.id)) bound.boundTo = undefined
    goods.initialQuantity = goods.limitQuantity = undefined
    if (goods.gift) {
      endGift(db, catalogue, goods)
      goods.gift = 0
      takeOffSale(db, catalogue, goods)
    }
    const blank = { name: '', filePath: '', residue: catalogue.leastStock, sold: 0, freeze: 0 }
    const row = db(catalogue.specifications).add({ ...blank, goodsId: goods.id, place: lastPlace(others) })
    return ok<GrouponGoodsSpec>(record(call, row))
  })

  route(`${family}/update`, signedIn, (call) => {
    const row = find(call, call.body.id)
    const { residue, ...changes } = readFields(call.body, piecesReaders(catalogue))
    Object.assign(row, changes)
    setStock(row, residue, call.body)
    return ok(null, '保存成功')
  })

  route(`${family}/batchUpdate`, signedIn, (call) => {
    const goods = goodsFor(call, catalogue, call.body.masterId)
    const ids = Array.isArray(call.body.ids) ? call.body.ids.map(String) : []
    const rows = specificationsOf(call.db, catalogue, goods.id).filter(({ id }) => ids.includes(String(id)))
    if (!rows.length) return refuse('请选择要修改的商品')
    for (const [row, change] of specificationChanges(catalogue, rows, call.body)) Object.assign(row, change)
    return ok(null, '修改成功')
  })

  route(`${family}/copy/:id`, signedIn, (call) => {
    const { id: _id, ...row } = find(call, call.params.id)
    const others = specificationsOf(call.db, catalogue, row.goodsId)
    call.db(catalogue.specifications).add({ ...row, sold: 0, place: lastPlace(others) })
    return ok(null, '复制成功')
  })

  route(`${family}/delete/:id`, signedIn, (call) => {
    const { id, goodsId } = find(call, call.params.id)
    call.db(catalogue.specifications).remove(id)
    endUnpriced(call.db, catalogue, call.db(catalogue.goods).find(goodsId)!)
    return ok(null, '删除成功')
  })

  for (const [path, to] of [
    ['top', 'top'],
    ['bottom', 'bottom'],
    ['moveUp', 'up'],
    ['moveDown', 'down'],
  ] as const) {
    route(`${family}/${path}/:id`, signedIn, (call) => {
      const row = find(call, call.params.id)
      movePlace(specificationsOf(call.db, catalogue, row.goodsId), row, to)
      return ok()
    })
  }
}
