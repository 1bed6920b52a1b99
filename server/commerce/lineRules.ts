import { shelf } from '../../src/utils/codes'
import { Refusal, type Db } from '../core'
import { choicesOf, soldFrom } from './cart'
import type { Catalogue, GoodsRow } from './catalogue'
import type { ProposedLine } from './proposals'

interface Ordered {
  goodsId: number
  quantity: number
}

export const piecesOf = (rows: Ordered[], goodsId: number) =>
  rows.reduce((sum, row) => sum + (row.goodsId === goodsId ? row.quantity : 0), 0)

/** A limit counts also without a start. */
function checkGoods({ id, name, ...goods }: GoodsRow, lines: Ordered[], before: Ordered[]) {
  const { initialQuantity: start = 0, limitQuantity: limit } = goods
  if (goods.status !== shelf.onSale || goods.systemDisable) throw new Refusal(`「${name}」已下架`)
  if (goods.freeze) throw new Refusal(`「${name}」已冻结，暂时不能购买`)
  const bought = piecesOf(before, id)
  const wanted = piecesOf(lines, id) + bought
  if (!limit) return
  if (wanted < start) throw new Refusal(`「${name}」至少购买${start}件`)
  if (wanted <= limit) return
  throw new Refusal(bought ? `「${name}」每人限购${limit}件，您已购买${bought}件` : `「${name}」最多购买${limit}件`)
}

function checkStock(db: Db, catalogue: Catalogue, lines: ProposedLine[]) {
  const wanted = new Map<{ name: string; residue: number }, { name: string; count: number }>()
  for (const line of lines) {
    const sold = soldFrom(db, catalogue, line)
    if (!sold) throw new Refusal(`「${line.name}」已失效`)
    // It may have lain in the cart since before there were any.
    if (!sold.chosen && choicesOf(db, catalogue, line.goodsId).length) {
      throw new Refusal(`请选择「${line.name}」的规格`)
    }
    if (sold.chosen?.freeze) throw new Refusal(`「${line.name}」已冻结，暂时不能购买`)
    const count = (wanted.get(sold.stocked)?.count ?? 0) + line.quantity
    wanted.set(sold.stocked, { name: line.specName ? `${line.name} ${line.specName}` : line.name, count })
  }
  const short = [...wanted].filter(([{ residue }, { count }]) => residue < count)
  if (short.length) throw new Refusal(`${short.map(([, { name }]) => `「${name}」`).join('')}库存不足`)
}

/** What must hold for the goods of an order. Where limits count for longer than one order, `before` was ordered already. */
export function checkLines(db: Db, catalogue: Catalogue, lines: ProposedLine[], before: Ordered[] = []) {
  for (const goodsId of new Set(lines.map((line) => line.goodsId))) {
    checkGoods(db(catalogue.goods).find(goodsId)!, lines, before)
  }
  checkStock(db, catalogue, lines)
}
