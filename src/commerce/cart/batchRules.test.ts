import { expect, it } from 'vitest'
import type { GoodsOnSale } from '@/api/goods'
import type { CartLine } from '@/api/shoppingCart'
import { boundsToAdd, fitDroppedStock, fitQuantity, hindrancesIn, isOverStock, mistakeIn } from './batchRules'

const line = (quantity: number, residue: number, start = 0, limit = 0) =>
  ({ quantity, residue, initialQuantity: start, limitQuantity: limit }) as CartLine

const short = '库存不足,已修改为最大库存数量'
const most = '存在购买限制,已修改为最大限购数量'
const least = '起购数量不足,已修改为最低起购数量'

it('bounds the one quantity of a batch by all of its lines', () => {
  const bundle = [line(3, 100, 2, 8), line(3, 100, 3, 5)]
  expect(fitQuantity(bundle, 4)).toEqual({ quantity: 4, says: [] })
  expect(fitQuantity(bundle, 7)).toEqual({ quantity: 5, says: [most] })
  expect(fitQuantity(bundle, 1)).toEqual({ quantity: 3, says: [least] })
  expect(fitQuantity([line(1, 12, 1, 10), line(1, 6)], 8)).toEqual({ quantity: 6, says: [short] })
  expect(fitQuantity([line(1, 12), line(1, 0)], 8)).toEqual({ quantity: 8, says: [] })
  expect(fitQuantity([line(1, 4, 6, 9)], 5)).toEqual({ quantity: 6, says: [short, least] })
  const texts = { quantity: 2, residue: '9', limitQuantity: '10' } as CartLine
  expect(fitQuantity([texts], 10)).toEqual({ quantity: 9, says: [short] })
})

it('takes as many as wanted and left once the stock has dropped, or takes the batch out', () => {
  const removed = '库存已低于起购数量已移除商品'
  const lowered = '选购数量超出库存,已修改为最大可购买数量'
  const bundle = [line(6, 4), line(6, 9)]
  expect(fitDroppedStock(bundle, 5)).toEqual({ quantity: 4, says: [lowered] })
  expect(fitDroppedStock(bundle, 2)).toEqual({ quantity: 2, says: [] })
  expect(fitDroppedStock(bundle, 0)).toEqual({ quantity: 0, says: [] })
  expect(fitDroppedStock([line(6, 4, 5, 9)], 5)).toEqual({ quantity: 0, says: [removed] })
  expect(fitDroppedStock([line(6, 4, 4, 9)], 5)).toEqual({ quantity: 4, says: [lowered] })
  expect(fitDroppedStock([line(6, 4, 3, 9)], 1)).toEqual({ quantity: 3, says: [] })
  expect(isOverStock([line(2, 9), line(2, 0)])).toBe(false)
  expect(fitDroppedStock([line(6, 4), line(6, 0)], 5)).toEqual({ quantity: 4, says: [lowered] })
})

it('names at once all that stops an order', () => {
  const goods = (goodsName: string, part: Partial<CartLine>) =>
    ({ goodsName, status: 1, residue: 9, ...part }) as CartLine
  const fine = [goods('A', {}), goods('B', { residue: null })]
  expect(hindrancesIn(fine)).toBe('')
  const stopped = [goods('C', { residue: '0' }), goods('C', { residue: 0 }), goods('D', { status: 0, residue: 0 })]
  expect(hindrancesIn([...fine, ...stopped])).toBe('「C」已售罄，「D」已下架')
})

it('lets nobody add more than the limit and the stock leave beside what lies in the cart', () => {
  const rules = {
    isLimited: ({ limitQuantity }: { limitQuantity?: unknown }) => Boolean(limitQuantity),
    noQuantity: '',
  }
  const badge = { id: 1, name: '徽章', residue: 9, initialQuantity: 2, limitQuantity: 5 } as GoodsOnSale
  const card = { id: 2, name: '卡片', residue: 3 } as GoodsOnSale
  const bundle = { ...badge, bundlingGoods: [card] } as GoodsOnSale
  const held = (quantity: number) => [{ goodsId: 1, quantity, residue: 9 } as CartLine]

  expect(boundsToAdd(card, [], rules)).toEqual({ min: 1, max: 3 })
  expect(boundsToAdd(badge, [], rules)).toEqual({ min: 2, max: 5 })
  expect(boundsToAdd(badge, held(1), rules)).toEqual({ min: 1, max: 4 })
  expect(boundsToAdd(badge, held(5), rules)).toEqual({ min: 0, max: 0 })
  expect(boundsToAdd(bundle, [], rules)).toEqual({ min: 2, max: 3 })

  const add = (goods: GoodsOnSale, quantity: number, inCart: CartLine[] = []) =>
    mistakeIn({ goods, quantity }, boundsToAdd(goods, inCart, rules), inCart, rules)
  expect(add(badge, 5)).toBe('')
  expect(add(badge, 6)).toBe('购买数量不符合起购限购规则')
  expect(add(badge, 5, held(5))).toBe('购物车数量已超出库存')
  expect(add(bundle, 4)).toBe('「卡片」库存不足')
})
