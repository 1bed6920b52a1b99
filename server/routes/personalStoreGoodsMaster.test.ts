import { afterAll, beforeAll, expect, test } from 'vitest'
import type { PersonalStoreGoods } from '../../src/api/personalStoreGoodsMaster'
import type { PersonalStoreOrderDraft } from '../../src/api/personalStoreOrder'
import type { PersonalStoreGoodsSpec } from '../../src/api/personalStoreGoodsSpec'
import { shopKind } from '../../src/utils/codes'
import { cartLines } from '../commerce/cart'
import { startServer, type RunningServer } from '../index'
import { storeCategories, storeGoods, storeSpecifications } from '../store/goods'
import { storeNamed } from '../store/stores'
import { call } from '../testing'
import { personNamed } from '../world/people'

let server: RunningServer
beforeAll(async () => {
  server = await startServer({ quiet: true })
})
afterAll(() => server.close())

const ask = <Data>(as: string, path: string, body?: unknown) =>
  call<Data>(server, path, body, personNamed(server.db, as).id)
const rowNamed = (name: string) => server.db(storeGoods).filter((row) => row.name === name)[0]!
const storeId = (name = '小满的谷子铺') => storeNamed(server.db, name).id

async function confirm(goodsId: number, quantity: number, specId: number | null = null) {
  const buyer = { userId: personNamed(server.db, '小鹿').id, originType: shopKind.store, shopId: storeId() }
  const line = { ...buyer, goodsId, quantity, ...(specId && { specId }) }
  const row = server.db(cartLines).add({ ...line, batchId: 0 })
  row.batchId = row.id
  return ask<PersonalStoreOrderDraft>('小鹿', 'personalStoreOrder/confirm', { originId: storeId(), ids: [row.id] })
}

test('a specification is sold from its price on, and the goods by itself before and after', async () => {
  const { id, categoryId: typeId } = rowNamed('海盐徽章')
  const query = { storeId: storeId(), status: 1, typeId, page: 1, size: 10 }
  const seen = async () => {
    const { data } = await ask<PersonalStoreGoods[]>('小鹿', 'personalStoreGoodsMaster/select', query)
    const { isSpec, price, minPrice } = data.find((goods) => goods.id === id)!
    const choices = await ask<PersonalStoreGoodsSpec[]>('小鹿', 'personalStoreGoodsSpec/select', { masterId: id })
    return { isSpec, price, minPrice, choices: choices.data.map(({ name }) => name) }
  }
  const plain = { isSpec: false, price: 18, minPrice: undefined, choices: [] }

  const { data: blank } = await ask<PersonalStoreGoodsSpec>('林小满', 'personalStoreGoodsSpec/preAdd', { masterId: id })
  await ask('林小满', 'personalStoreGoodsSpec/update', { ...blank, name: '蓝', residue: 8 })
  expect(await seen()).toEqual(plain)
  expect((await confirm(id, 1)).data.goodsAmount).toBe(18)
  await ask('林小满', 'personalStoreGoodsSpec/update', { ...blank, name: '蓝', price: '20.00' })
  expect(await seen()).toEqual({ isSpec: true, price: 18, minPrice: 20, choices: ['蓝'] })
  expect((await confirm(id, 1, Number(blank.id))).data.goodsAmount).toBe(20)
  await ask('林小满', `personalStoreGoodsSpec/delete/${blank.id}`)
  expect(await seen()).toEqual(plain)
})

test('a goods leaves the shelf with its last price, and returns with a new one', async () => {
  const bag = rowNamed('盲袋')
  const choices = server.db(storeSpecifications).filter(({ goodsId }) => goodsId === bag.id)
  for (const { id } of choices) {
    expect(bag.status).toBe(1)
    await ask('云朵贩卖机', `personalStoreGoodsSpec/delete/${id}`)
  }
  expect(bag.status).toBe(2)
  const sell = async () => (await ask('云朵贩卖机', `personalStoreGoodsMaster/addUp/${bag.id}`)).message
  expect(await sell()).toBe('请填写价格')
  await ask('云朵贩卖机', 'personalStoreGoodsMaster/update', { id: bag.id, price: '0.00' })
  expect(await sell()).toBe('上架成功')
})

test('what is limited, frozen or sold out is refused before it is ordered', async () => {
  expect(await confirm(rowNamed('限定立牌').id, 2)).toMatchObject({ success: true })
  const refusals: [string, number, string][] = [
    ['限定立牌', 3, '「限定立牌」最多购买2件'],
    ['签绘色纸', 1, '「签绘色纸」已冻结，暂时不能购买'],
    ['贴纸包', 1, '「贴纸包」库存不足'],
    ['双人立牌', 1, '「双人立牌」已下架'],
  ]
  for (const [name, quantity, message] of refusals) {
    expect(await confirm(rowNamed(name).id, quantity)).toMatchObject({ success: false, message })
  }
})

test('only who looks after the goods changes them, and nobody once the store has ended', async () => {
  const freeze = (as: string, names: string[], store?: string) => {
    const ids = names.map((name) => rowNamed(name).id)
    return ask(as, 'personalStoreGoodsMaster/batchUpdate', { storeId: storeId(store), ids, freeze: 1 })
  }
  expect((await freeze('小鹿', ['海盐徽章'])).message).toBe('无操作权限')
  expect((await freeze('林小满', ['同学录'], '毕业季小店')).message).toBe('店铺已结束，商品不能再修改')
  expect((await freeze('小明明', ['明信片套组'])).message).toBe('多规格不支持批量设置')
  expect((await freeze('小明明', ['明信片套组', '海盐徽章'])).success).toBe(true)
  expect([rowNamed('明信片套组').freeze, rowNamed('海盐徽章').freeze]).toEqual([0, 1])
})

test('pages that ask for no page get every category', async () => {
  for (let index = 0; index < 9; index++) {
    await ask('林小满', 'personalStoreGoodsType/insert', { storeId: storeId(), name: `分类${index}` })
  }
  const { data } = await ask<unknown[]>('小鹿', 'personalStoreGoodsType/selectForStore', { storeId: storeId() })
  expect(data).toHaveLength(server.db(storeCategories).filter(({ shopId }) => shopId === storeId()).length)
  expect(data).toHaveLength(13)
})
