import { expect, test } from 'vitest'
import type { GrouponGoods } from '../../src/api/grouponGoodsMaster'
import type { GrouponGoodsSpec } from '../../src/api/grouponGoodsSpec'
import type { CartCard } from '../../src/api/shoppingCart'
import { collection, shelf } from '../../src/utils/codes'
import type { Db } from '../core'
import { groupOrders, linesOf } from '../groupBuy/orders'
import { groupShop } from '../groupBuy/shop'
import { startServer, type RunningServer } from '../index'
import { storeOrders } from '../store/orders'
import { storeShop } from '../store/shop'
import { stores } from '../store/stores'
import { stallOrders } from '../stall/orders'
import { stallShop } from '../stall/shop'
import { stalls } from '../stall/stalls'
import { call } from '../testing'
import { personNamed } from '../world/people'
import { cartLines, type Shop } from './cart'
import type { SoldLine } from './selling'

const waits = ({ status, paymentType }: { status: number; paymentType: number }) =>
  !status && paymentType === collection.platform

const shops: [family: string, kind: Shop, unpaidLine: (db: Db) => SoldLine][] = [
  ['grouponGoods', groupShop, (db) => linesOf(db, db(groupOrders).filter(waits)[0]!.id)[0]!],
  ['boothGoods', stallShop, (db) => db(stallOrders).filter(waits)[0]!.lines[0]!],
  ['personalStoreGoods', storeShop, (db) => db(storeOrders).filter(waits)[0]!.lines[0]!],
]

/** The last two of a specification lie in an order that nobody has paid for; somebody else has them in the cart. */
function takeTheLast(db: Db, { originType, catalogue }: Shop, line: SoldLine) {
  const { id: goodsId, shopId } = db(catalogue.goods).find(line.goodsId)!
  const kind = { name: '红', filePath: '', price: 1500, residue: 0, sold: 2, freeze: 0 }
  const { id: specId } = db(catalogue.specifications).add({ ...kind, goodsId, place: 1 })
  Object.assign(line, { specId, quantity: 2 })
  const { id: userId } = personNamed(db, '小鹿')
  const row = db(cartLines).add({ userId, originType, shopId, batchId: 0, goodsId, specId, quantity: 1 })
  row.batchId = row.id
  return { goodsId, shopId, specId }
}

test.each(shops)('%s: what nobody has paid for in time is on sale again for whoever looks', async (...shop) => {
  const [family, kind, unpaidLine] = shop
  const { shopField } = kind.catalogue
  type Taken = ReturnType<typeof takeTheLast>
  const ask = async <Data>(server: RunningServer, path: string, body: object) =>
    (await call<Data>(server, path, body, personNamed(server.db, '小鹿').id)).data
  const looks: Record<string, (server: RunningServer, taken: Taken) => Promise<unknown>> = {
    shelf: async (server, { shopId, goodsId }) =>
      (await ask<GrouponGoods[]>(server, `${family}Master/select`, { [shopField]: shopId, page: 1, size: 99 })).find(
        ({ id }) => id === goodsId,
      )!.maxTotal,
    specifications: async (server, { goodsId: masterId }) =>
      (await ask<GrouponGoodsSpec[]>(server, `${family}Spec/select`, { masterId }))[0]!.residue,
    cart: async (server, { shopId: originId }) =>
      (await ask<CartCard[]>(server, 'shoppingCart/select', { originType: kind.originType, originId }))[0]!
        .groupListDto[0]!.shoppingCartDto[0]!.residue,
  }
  for (const [name, look] of Object.entries(looks)) {
    const server = await startServer({ quiet: true })
    const taken = takeTheLast(server.db, kind, unpaidLine(server.db))
    expect(await look(server, taken), name).toBe(0)
    server.clock.move(31 * 60_000)
    expect(await look(server, taken), name).toBe(2)
    await server.close()
  }
})

const copiedShops = [
  ['booth', (db: Db, id: number) => db(stalls).find(id)!, ...shops[1]!],
  ['personalStore', (db: Db, id: number) => db(stores).find(id)!, ...shops[2]!],
] as const

test.each(copiedShops)(
  '%s: a copy opens with what is left on sale, and nothing else',
  async (shop, find, _, kind, unpaidLine) => {
    const server = await startServer({ quiet: true })
    const { db } = server
    const { shopId, goodsId } = takeTheLast(db, kind, unpaidLine(db))
    db(kind.catalogue.goods).find(goodsId)!.name = '最后两件'
    const { ownerId } = find(db, shopId)
    const copied = async () => {
      const { data: id } = await call<number>(server, `${shop}/copy/${shopId}`, {}, ownerId)
      return db(kind.catalogue.goods).filter((row) => row.shopId === id && row.name === '最后两件')[0]!.status
    }
    expect(await copied()).toBe(shelf.waiting)
    server.clock.move(31 * 60_000)
    expect(await copied()).toBe(shelf.onSale)
    await server.close()
  },
)
