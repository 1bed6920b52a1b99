import { expect, test } from 'vitest'
import { groupOrderState, preemptionRole, shelf } from '../../src/utils/codes'
import { createBackend } from '../core/backend'
import { createClock } from '../core/clock'
import { createDb } from '../core/table'
import { groupGoods } from '../groupBuy/goods'
import { groupBuyNamed } from '../groupBuy/groupBuys'
import { checkOrder } from '../groupBuy/orderRules'
import { groupOrders, linesOf } from '../groupBuy/orders'
import { groupHelpers } from '../groupBuy/staff'
import { fillTown } from '../samples'
import { stallCatalogue } from '../stall/catalogue'
import { personNamed, type Person } from '../world/people'
import type { GoodsRow } from './catalogue'
import { giftFor } from './gifts'
import { checkLines } from './lineRules'

const [badgeId, red, frozenBlue] = [1, 1, 2]

/** Three badges, or three in each of two colours. */
function shopWith(change: Partial<GoodsRow>, hasColours = true) {
  const db = createDb('people', createClock())
  const flags = { goodsStatus: 0, freeze: 0, required: 0, freeShip: 0, gift: 0, systemDisable: 0 }
  const pieces = { filePath: '', price: 1000, residue: 3, sold: 0 }
  const badge = { shopId: 1, categoryId: 1, place: 1, name: '徽章', status: shelf.onSale, ...pieces, ...flags }
  db(stallCatalogue.goods).add({ ...badge, id: badgeId, ...change })
  if (!hasColours) return db
  const colour = { goodsId: badgeId, place: 1, ...pieces }
  db(stallCatalogue.specifications).add({ ...colour, id: red, name: '红', freeze: 0 })
  db(stallCatalogue.specifications).add({ ...colour, id: frozenBlue, name: '蓝', freeze: 1 })
  return db
}

type Line = [quantity: number, specId?: number]
const limited = { initialQuantity: 2, limitQuantity: 3, residue: 9 }
const orders: [what: string, goods: Partial<GoodsRow>, lines: Line[], before: number, refusal?: string][] = [
  ['all that is left, in two lines', {}, [[2], [1]], 0],
  ['more than is left, in two lines', {}, [[2], [2]], 0, '「徽章」库存不足'],
  ['no colour, where there are some by now', {}, [[1], [1, red]], 0, '请选择「徽章」的规格'],
  ['what its seller has taken down', { status: shelf.waiting }, [[1]], 0, '「徽章」已下架'],
  ['what the platform has blocked', { systemDisable: 1 }, [[1]], 0, '「徽章」已下架'],
  ['what is frozen', { freeze: 1 }, [[1]], 0, '「徽章」已冻结，暂时不能购买'],
  ['a frozen specification', {}, [[1, red], [1, frozenBlue]], 0, '「徽章」已冻结，暂时不能购买'],
  ['too few', limited, [[1]], 0, '「徽章」至少购买2件'],
  ['one more, for who has enough', limited, [[1]], 2],
  ['too many, in two lines', limited, [[2], [2]], 0, '「徽章」最多购买3件'],
  ['too many, for who has some', limited, [[2]], 2, '「徽章」每人限购3件，您已购买2件'],
] // prettier-ignore

test.each(orders)('an order of %s', (_, change, wanted, before, refusal) => {
  const db = shopWith(
    change,
    wanted.some(([, specId]) => specId),
  )
  const goods = { goodsId: badgeId, name: '徽章', specName: '', filePath: '', price: 1000 }
  const lines = wanted.map(([quantity, specId], cartId) => ({ ...goods, cartId, quantity, specId }))
  const check = () => checkLines(db, stallCatalogue, lines, [{ goodsId: badgeId, quantity: before }])
  if (refusal) expect(check).toThrow(refusal)
  else expect(check).not.toThrow()
})

test('a gift goes with orders from its amount on, as long as there is any and it may be given', () => {
  const given = (residue: number, total: number, change?: Partial<GoodsRow>) => {
    const db = shopWith({ residue, ...change })
    db(stallCatalogue.gifts).add({ shopId: 1, goodsId: badgeId, giftCondition: 100 })
    return giftFor(db, stallCatalogue, 1, total)?.name
  }
  expect([given(1, 9999), given(1, 10000), given(0, 10000)]).toEqual([undefined, '徽章', undefined])
  expect([given(1, 10000, { status: shelf.waiting }), given(1, 10000, { systemDisable: 1 })]).toEqual([
    undefined,
    undefined,
  ])
})

function openTown() {
  const town = createBackend()
  fillTown(town.db)
  return town
}

test('what was called off counts towards no limit of a group-buy', () => {
  const town = openTown()
  const { db } = town
  const buyer = personNamed(db, '七七同学')
  const groupBuy = groupBuyNamed(db, '月海挂件拼团')
  const [order] = db(groupOrders).filter((row) => row.userId === buyer.id && row.grouponId === groupBuy.id)
  const [line] = linesOf(db, order!.id)
  db(groupGoods).find(line!.goodsId)!.limitQuantity = line!.quantity
  const buyAgain = () => checkOrder(town, buyer, groupBuy, [{ ...line!, cartId: 1 }])
  expect(buyAgain).toThrow('每人限购')
  order!.status = groupOrderState.cancelled
  expect(buyAgain).not.toThrow()
})

test('at first only those may order whom the leader lets in, then everybody', () => {
  const town = openTown()
  const { db, clock } = town
  const groupBuy = groupBuyNamed(db, '烫金小熊章，限量两百')
  const [leader, admin, friend, stranger] = ['小熊掌柜', '小明明', '小鹿', '阿圆'].map((name) => personNamed(db, name))
  const helper = { grouponId: groupBuy.id, auths: [] }
  db(groupHelpers).add({ ...helper, userId: admin!.id, role: preemptionRole.admin })
  db(groupHelpers).add({ ...helper, userId: friend!.id, role: preemptionRole.priorityMember })
  const tryAs = (person?: Person) => () => checkOrder(town, person!, groupBuy, [])

  const first = [leader, admin, friend, stranger]
  for (const preemptionType of [3, 2, 1]) {
    groupBuy.preemptionType = preemptionType
    expect(tryAs(first[preemptionType - 1])).not.toThrow()
    expect(tryAs(first[preemptionType])).toThrow('正在优先购买')
  }
  clock.move(30 * 60_000)
  expect(tryAs(stranger)).not.toThrow()
})
