import { afterAll, beforeAll, expect, test } from 'vitest'
import { groupOrderState } from '../../src/utils/codes'
import { dispatches } from '../groupBuy/dispatches'
import { groupBuyNamed } from '../groupBuy/groupBuys'
import { groupOrders, linesOf } from '../groupBuy/orders'
import { startServer, type RunningServer } from '../index'
import { societies } from '../society/societies'
import { stallOrders } from '../stall/orders'
import { stallAdmins } from '../stall/staff'
import { stallNamed } from '../stall/stalls'
import { storeOrders } from '../store/orders'
import { storeAdmins } from '../store/staff'
import { storeNamed } from '../store/stores'
import { storeTransfers } from '../store/transfers'
import { call } from '../testing'
import { personNamed } from '../world/people'

let server: RunningServer
beforeAll(async () => {
  server = await startServer({ quiet: true })
})
afterAll(() => server.close())

type Attempt = [name: string, path: string, body?: object]

test('what pages offer only to one side, the backend refuses to everybody else', async () => {
  const { db } = server
  const idOf = (name: string) => personNamed(db, name).id
  const answersTo = async ([name, path, body]: Attempt) => {
    const { message, data } = await call<unknown>(server, path, body, idOf(name))
    return Array.isArray(data) ? data : message
  }

  // 小明明 may do everything at the group-buy and look after the store's goods, 阿圆 after the orders of both.
  const grouponId = groupBuyNamed(db, '月海挂件拼团').id
  const stallId = stallNamed(db, '林小满的抽屉').id
  const storeId = storeNamed(db, '云朵杂货铺').id
  const orderOf = (name: string) =>
    db(groupOrders).filter((row) => row.grouponId === grouponId && row.userId === idOf(name))[0]!
  const bought = db(stallOrders).filter((row) => row.stallId === stallId && row.userId === idOf('豆沙面包'))[0]!
  const transfer = db(storeTransfers).filter(({ orderId }) => db(storeOrders).find(orderId)!.storeId === storeId)[0]!
  const stallAdmin = db(stallAdmins).filter((row) => row.stallId === stallId)[0]!
  const storeAdmin = db(storeAdmins).filter((row) => row.storeId === storeId)[0]!
  // Goods of two group-buys lie in this parcel: 阿圆 looks after the orders of one.
  const parcel = db(dispatches).filter(({ ownerId }) => ownerId === idOf('团长阿柚'))[0]!
  linesOf(db, orderOf('海盐芝士').id)[0]!.dispatchId = parcel.id

  const refused: Attempt[] = [
    ['小鹿', 'grouponOrder/updateOrderStatus', { ids: [orderOf('小鹿').id], status: groupOrderState.paid }],
    ['小明明', 'groupon/additionallyCharge', { orderIds: [orderOf('小鹿').id], addType: 0, amount: 5 }],
    ['小鹿', `grouponGoodsMaster/export/${grouponId}`],
    ['山茶花开了', `grouponDeliveryOrder/copyAddress/${parcel.id}`],
    ['阿圆', `grouponDeliveryOrder/getForGrouponOwner/${parcel.id}`],
    ['林小满', `boothOrder/finish/${bought.id}`],
    ['豆沙面包', `boothAdmin/delete/${stallAdmin.id}`],
    ['小鹿', `booth/selectPayTypePic/${stallNamed(db, '云朵贩卖机｜原创贴纸').id}`],
    ['林小满', 'personalStoreOrder/selectForStore', { storeId }],
    ['小明明', `personalStoreTransferRecord/audit/${transfer.orderId}/1`],
    ['阿圆', `personalStoreAdmin/delete/${storeAdmin.id}`],
  ]
  for (const attempt of refused) expect.soft(await answersTo(attempt), attempt.slice(0, 2).join(' ')).toBe('无操作权限')

  const empty: Attempt[] = [
    ['山茶花开了', 'grouponOrder/select', { grouponId }],
    ['山茶花开了', 'groupon/selectPayTypePic', { ids: [grouponId] }],
  ]
  for (const attempt of empty) expect.soft(await answersTo(attempt), attempt.slice(0, 2).join(' ')).toEqual([])

  const society = { id: db(societies).all()[0]!.id, createUserId: idOf('海盐芝士') }
  expect(await answersTo(['海盐芝士', 'corporation/changeCorporation', society])).toBe('无操作权限')
  const blocked: Attempt = ['一颗豆', 'userPersonal/getUserArticleByUserId/0/0', { id: idOf('林小满') }]
  expect(await answersTo(blocked)).toBe('由于对方设置，您无法查看对方的内容')
})
