import { expect, it } from 'vitest'
import type { CartLine } from '@/api/shoppingCart'
import { fitDroppedStock, fitQuantity, hindrancesIn, isOverStock } from './batchRules'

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
