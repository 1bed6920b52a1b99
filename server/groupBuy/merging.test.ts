import { afterEach, beforeEach, expect, test } from 'vitest'
import { groupOrderState } from '../../src/utils/codes'
import { startServer, type RunningServer } from '../index'
import { call } from '../testing'
import { personNamed } from '../world/people'
import { groupGoods } from './goods'
import { groupBuyNamed } from './groupBuys'
import { dispatchOf } from './dispatches'
import { groupOrders, linesOf, nodesOf } from './orders'

let server: RunningServer
beforeEach(async () => {
  server = await startServer({ quiet: true })
})
afterEach(() => server.close())

const waitingOf = (name: string) => {
  const { db } = server
  const { id } = groupBuyNamed(db, '星海第二弹（已截团）')
  return db(groupOrders).filter(
    (order) =>
      order.grouponId === id &&
      order.userId === personNamed(db, name).id &&
      order.status === groupOrderState.toDispatch &&
      linesOf(db, order.id).every((line) => !dispatchOf(db, line)),
  )
}
const merge = (ids: unknown[], as = '团长阿柚') =>
  call(server, 'grouponOrder/mergeOrder', { ids }, personNamed(server.db, as).id)

test('orders of one member become one, with all that was in them and all that was paid', async () => {
  const { db } = server
  const [orders, others] = [waitingOf('小鹿'), waitingOf('阿圆')]
  const ids = orders.map(({ id }) => id)
  const contents = (of: number[]) => of.flatMap((id) => linesOf(db, id)).map(({ name, quantity, stockedAt }) => [name, quantity, stockedAt]) // prettier-ignore
  const paid = () => ids.flatMap((id) => nodesOf(db, id)).reduce((sum, { amount }) => sum + amount, 0)
  const [held, sum, stock] = [contents(ids), paid(), db(groupGoods).all().map(({ residue }) => residue)] // prettier-ignore

  for (const [wanted, as, message] of [
    [[...ids, others[0]!.id], undefined, '仅支持同一账户的订单合并'],
    [[ids[0], ids[0]], undefined, '请至少选择两个订单'],
    [ids, '小鹿', '无操作权限'],
  ] as const) {
    expect((await merge([...wanted], as)).message).toBe(message)
  }
  expect(waitingOf('小鹿')).toHaveLength(orders.length)

  for (const [index, order] of orders.entries())
    Object.assign(order, { vouchers: ['/proof.webp'], isChecked: index === 0 })
  // Named twice, an order is still one.
  expect((await merge([...ids, ids[1]])).message).toBe('合并成功')
  const [merged, ...rest] = waitingOf('小鹿')
  expect(rest).toEqual([])
  expect(merged).toMatchObject({ type: 3, additional: 1, vouchers: ['/proof.webp'], isChecked: false })
  // Nobody is to pay back what has only moved.
  expect(orders.flatMap(({ vouchers }) => vouchers)).toEqual([])
  expect(contents([merged!.id])).toEqual(held)
  expect([nodesOf(db, merged!.id).reduce((total, { amount }) => total + amount, 0), paid()]).toEqual([sum, 0])
  expect(db(groupGoods).all().map(({ residue }) => residue)).toEqual(stock) // prettier-ignore
  expect((await merge(ids)).message).toBe('已关闭的订单无法合并')
})
