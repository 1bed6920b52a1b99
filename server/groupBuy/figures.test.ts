import { expect, test } from 'vitest'
import type { GoodsFigures } from '../../src/api/goods'
import type { GrouponFigures } from '../../src/api/groupon'
import type { PlacedOrder } from '../../src/api/grouponOrder'
import { startServer } from '../index'
import { call } from '../testing'
import { personNamed } from '../world/people'
import { groupGoods } from './goods'
import { groupBuyNamed } from './groupBuys'

test('the figures are what the paid lines of live orders add up to, also after one is cancelled', async () => {
  const server = await startServer({ quiet: true })
  const { id } = groupBuyNamed(server.db, '星海第三弹徽章拼团')
  const as = <Data>(name: string, path: string, body: unknown = {}) =>
    call<Data>(server, path, body, personNamed(server.db, name).id)
  const paid = async () => (await as<GrouponFigures>('阿圆', `groupon/getStatisticData/${id}`)).data
  const goods = async () => (await as<GoodsFigures>('阿圆', `grouponGoodsMaster/getStatisticData/${id}`)).data
  const orders = async () => {
    const query = { grouponId: id, page: 1, size: 100 }
    const { data } = await as<PlacedOrder[]>('团长阿柚', 'grouponOrder/select', query)
    return data.filter(({ status }) => status !== 2 && status !== 3)
  }
  const sumOf = (rows: PlacedOrder[]) =>
    rows
      .flatMap(({ payParams }) => payParams ?? [])
      .reduce((fen, node) => fen + Math.round(Number(node.payAmount) * 100), 0)

  expect(await as('小鹿', `groupon/getStatisticData/${id}`)).toMatchObject({ message: '无操作权限' })
  const [before, stock] = [await paid(), await goods()]
  const [cancelled] = await orders()
  await as('团长阿柚', `grouponOrder/cancel/${cancelled!.id}`)

  const [after, left, rest] = [await paid(), await goods(), await orders()]
  expect(after.grouponMoney * 100).toBeCloseTo(sumOf(rest))
  expect(after.orderNum).toBe(before.orderNum - 1)
  expect(left).toMatchObject({ total: stock.total, soldNum: stock.soldNum - cancelled!.quantity })

  const [sold] = server.db(groupGoods).filter((row) => row.shopId === id && row.sold > 0)
  await as('团长阿柚', 'grouponGoodsSpec/preAdd', { masterId: sold!.id })
  expect((await goods()).soldNum, 'whole, before there were specifications').toBe(left.soldNum)
  await as('团长阿柚', `grouponGoodsMaster/addDown/${sold!.id}`)
  expect(await goods(), 'off the shelf').toMatchObject({ upNum: left.upNum - 1, soldNum: left.soldNum })
  await server.close()
})
