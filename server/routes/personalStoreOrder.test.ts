import { afterEach, beforeEach, expect, test } from 'vitest'
import type { PersonalStoreOrder, PersonalStoreOrderDraft } from '../../src/api/personalStoreOrder'
import type { CartCard } from '../../src/api/shoppingCart'
import { shopKind, storeOrderState as state } from '../../src/utils/codes'
import { coupons } from '../commerce/coupons'
import { startServer, type RunningServer } from '../index'
import { storeGoods } from '../personalStore/catalogue'
import { storeOrders } from '../personalStore/orders'
import { storeNamed, stores } from '../personalStore/stores'
import { call } from '../testing'
import { personNamed } from '../world/people'

let server: RunningServer
beforeEach(async () => {
  server = await startServer({ quiet: true })
})
afterEach(() => server.close())

const clouds = '云朵杂货铺'
const as = <Data = Record<string, unknown>>(name: string, path: string, body?: unknown) =>
  call<Data>(server, path, body, personNamed(server.db, name).id)
const storeId = (name = clouds) => storeNamed(server.db, name).id
const goods = (name: string) => server.db(storeGoods).filter((row) => row.name === name)[0]!
const pay = (orderNo: unknown) => call(server, 'dev/pay', { orderNo })
const read = async (name: string, id: unknown) =>
  (await as<PersonalStoreOrder>(name, `personalStoreOrder/select/${id}`)).data

/** What somebody is offered for some pieces. */
async function offer(buyer: string, store: string, ...wanted: [name: string, quantity: number][]) {
  const [originId, originType] = [storeId(store), shopKind.store]
  const lines = wanted.map(([name, quantity]) => ({ goodsId: goods(name).id, quantity }))
  await as(buyer, `shoppingCart/add/${originId}/${originType}`, lines)
  const cart = await as<CartCard[]>(buyer, 'shoppingCart/select', { originType, originId })
  const ids = cart.data
    .flatMap((card) => card.groupListDto)
    .flatMap((batch) => batch.shoppingCartDto.map(({ id }) => id))
  return as<PersonalStoreOrderDraft>(buyer, 'personalStoreOrder/confirm', { originId, originType: 0, ids })
}

const create = (buyer: string, draft: object) =>
  as<{ orderNo: string | null }>(buyer, 'personalStoreOrder/createOrder', { ...draft, payType: 1 })
const orderOf = (draft: { orderNo: string }) =>
  server.db(storeOrders).filter(({ orderNo }) => orderNo === draft.orderNo)[0]!

test('what is offered is what is charged, once, and comes back when nobody pays', async () => {
  const { data: draft } = await offer('林小满', clouds, ['明信片', 4])
  expect(draft).toMatchObject({ goodsAmount: 50, postageAmount: 8.1, totalAmount: 58.1, quantity: 4, addressId: 1 })
  const coupon = server.db(coupons).filter(({ userType }) => userType === 3)[0]!
  const { residue } = goods('明信片')

  // A page's own sums count for nothing.
  const first = await create('林小满', { ...draft, totalAmount: 1, couponId: coupon.id })
  const again = await create('林小满', { ...draft, couponId: coupon.id })
  expect(again.data).toEqual(first.data)
  expect(first.data).toMatchObject({ alipayPayParams: expect.stringContaining('amount=48.1') })
  expect(goods('明信片').residue).toBe(residue - 4)

  server.clock.move(31 * 60_000)
  const { data: listed } = await as<PersonalStoreOrder[]>('林小满', 'personalStoreOrder/select', { page: 1, status: 7 })
  expect(listed[0]).toMatchObject({ orderNo: draft.orderNo, status: state.timedOut })
  // With the four of her older order, whose time is over, too.
  expect([goods('明信片').residue, coupon.orderId]).toEqual([residue + 4, undefined])
  expect((await create('林小满', draft)).message).toBe('订单已关闭，请重新选购')
  // Late money goes back.
  expect((await pay(first.data.orderNo)).data).toMatchObject({ status: 'returned' })
})

test('freight follows the address, and nothing goes where nobody delivers', async () => {
  const { data: draft } = await offer('林小满', clouds, ['云朵贴纸', 1], ['雨滴贴纸', 1])
  const freight = (addressId: unknown) => as('林小满', 'personalStoreOrder/resetPostageAmount', { ...draft, addressId })
  expect((await freight(2)).data).toBe(12.3)
  expect((await freight(3)).message).toBe('该地区暂不配送')
  expect((await create('林小满', { ...draft, addressId: 3 })).message).toBe('该地区暂不配送')
  expect((await create('林小满', { ...draft, addressId: null })).message).toBe('请选择收货地址')
  expect((await freight(4)).message).toBe('收货地址不存在')
  const { data } = await create('林小满', { ...draft, addressId: 2 })
  await pay(data.orderNo)
  expect(await read('云朵贩卖机', orderOf(draft).id)).toMatchObject({
    ...{ status: state.toShip, totalAmount: 12.6, receiveAddressDetail: '体育西路 57 号 9 楼前台' },
    orderPays: [{ status: 2, payAmount: 12.6 }],
  })
  const nobody = await offer('青柠汽水', clouds, ['云朵贴纸', 1])
  expect(nobody.data).toMatchObject({ postageAmount: null, totalAmount: 0.1 })
  expect(nobody.data.addressId).toBeUndefined()
})

test('a store that closed meanwhile, a price that changed and a stock that is gone are told by name', async () => {
  const { data: draft } = await offer('林小满', clouds, ['云朵抱枕', 2])
  const store = server.db(stores).find(storeId())!
  store.status = 2
  expect((await create('林小满', draft)).message).toBe('当前店铺暂停营业')
  store.status = 1
  goods('云朵抱枕').residue = 1
  expect((await create('林小满', draft)).message).toBe('「云朵抱枕」库存不足')
  goods('云朵抱枕').residue = 3
  goods('云朵抱枕').price = 1
  expect((await create('林小满', draft)).message).toBe('商品价格已变动，请重新确认')
  expect(orderOf(draft)).toBeUndefined()
})
