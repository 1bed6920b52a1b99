import type { RunningServer } from '../server'
import { storeOrders } from '../server/store/orders'
import { storeNamed } from '../server/store/stores'
import { storeTransfers } from '../server/store/transfers'
import { storeOrderState, storeState } from '../src/utils/codes'
import { button, says, topButton } from './support/steps'
import { expect, test } from './support/test'

const owner = '13800138012'
const storeIn = ({ db }: RunningServer) => storeNamed(db, '云朵杂货铺')
const dashboardOf = (server: RunningServer) => `/pages/StoreManagement/index?id=${storeIn(server).id}`
const ordersIn = ({ db }: RunningServer, storeId: number) => db(storeOrders).filter((row) => row.storeId === storeId)

test('an owner takes a store down once, and deletes it only when nobody waits for anything', async ({
  openPhone,
  server,
}) => {
  const store = storeIn(server)
  const goOn = server.faults.hold({ path: `personalStore/select/${store.id}` })
  const page = await openPhone({ as: owner, address: dashboardOf(server) })
  await button(page, '商品编辑').click()
  await says(page, '店铺信息加载中，请稍后再试')
  goOn()

  await button(page, '下架店铺').click()
  await button(page, '确定').dblclick()
  await says(page, '下架成功')
  await expect(button(page, '下架店铺')).toBeDisabled()
  await expect(button(page, '上架店铺')).toBeEnabled()
  expect(server.requests.of('personalStore/changeStatus')).toHaveLength(1)
  expect(store.status).toBe(storeState.takenDown)

  await button(page, '删除店铺').click()
  await button(page, '确定').click()
  await says(page, '还有未完成的订单，不能删除店铺')
  for (const order of ordersIn(server, store.id)) order.status = storeOrderState.cancelled
  await button(page, '删除店铺').click()
  await button(page, '确定').click()
  await says(page, '删除成功')
  await expect(page).not.toHaveURL(/StoreManagement/)
})

test('a store that did not come has nothing to press but the way to try again', async ({ openPhone, server }) => {
  server.faults.add({ path: `personalStore/select/${storeIn(server).id}`, message: '系统繁忙' })
  const page = await openPhone({ as: owner, address: dashboardOf(server) })
  await expect(button(page, '重新加载')).toBeVisible()
  await expect(button(page, '删除店铺')).toHaveCount(0)
  await button(page, '重新加载').click()
  await expect(button(page, '删除店铺')).toBeVisible()
})

test('helpers are told what is not theirs, and one poster serves both buttons', async ({ openPhone, server }) => {
  const helper = await openPhone({ as: '13800138002', address: dashboardOf(server) })
  await expect(button(helper, '下架店铺')).toBeEnabled()
  for (const name of ['下架店铺', '结束开店', '删除店铺', '导出Excel']) {
    await button(helper, name).click()
    await says(helper, '无操作权限')
    await expect(helper.getByRole('status')).toBeEmpty()
  }

  const page = await openPhone({ as: owner, address: dashboardOf(server) })
  await expect(button(page, '下架店铺')).toBeEnabled()
  const before = server.requests.of('wxMiniProgram').length
  for (const name of ['宣图', '分享']) {
    await button(page, name).click()
    await expect(page.getByText('app内扫码')).toBeVisible()
    await page.goBack()
    await expect(page.getByText('app内扫码')).toBeHidden()
  }
  expect(server.requests.of('wxMiniProgram').length - before).toBe(1)
})

test('a parcel goes out with the carrier of the number that was typed last, and only where its label says', async ({
  openPhone,
  server,
}) => {
  const order = ordersIn(server, storeIn(server).id).find(({ status }) => status === storeOrderState.toShip)!
  const page = await openPhone({ as: owner, address: `/pages/StoreOrders/Delivery?id=${order.id}` })
  await button(page, '确认').click()
  await says(page, '请输入快递单号')
  const number = page.getByPlaceholder('请输入快递单号')
  await number.fill('QN7')
  await number.blur()
  await expect(page.getByText('青鸟快递')).toBeVisible()
  server.faults.add({ path: 'logistics/getAllCompanies', delay: 600, times: 1 })
  await number.fill(' BG7 ')

  // While it is being packed it has become somebody else's.
  Object.assign(order, { addressId: 4, receivePerson: '七七', receiveAddressDetail: '文三路 199 号 6 幢 502' })
  await button(page, '确认').dblclick()
  await says(page, '收货地址已变更，请重新确认')
  await expect(page.getByText('文三路 199 号 6 幢 502')).toBeVisible()
  await expect(number).toHaveValue(' BG7 ')
  await button(page, '确认').dblclick()
  await says(page, '发货成功')
  expect(order).toMatchObject({ status: storeOrderState.shipped, logisticsNo: 'BG7', logisticsCompany: 'BG' })
  expect(server.requests.of('personalStoreOrder/delivery')).toHaveLength(2)
})

test('a hand-over is decided once, and the next one comes up', async ({ openPhone, server }) => {
  const [order, ...others] = ordersIn(server, storeIn(server).id).filter(
    ({ status }) => status === storeOrderState.toShip,
  )
  const transfers = server.db(storeTransfers)
  for (const { id } of transfers.all()) transfers.remove(id)
  const waiting = { status: 0, time: server.clock.now() }
  for (const { id: orderId, userId } of others) transfers.add({ ...waiting, orderId, userId })
  const newest = transfers.add({ ...waiting, orderId: order!.id, userId: order!.userId, time: waiting.time + 1 })

  const page = await openPhone({ as: owner, address: `/pages/StoreManagement/TransferAudit?shopId=${order!.storeId}` })
  const cards = page.locator('.transfer-request')
  await expect(page.getByText(`共 ${others.length + 1} 条`)).toBeVisible()
  await cards.first().getByRole('button', { name: '拒绝' }).click()
  const decide = server.faults.hold({ path: 'personalStoreTransferRecord/audit' })
  await topButton(page, '确认').dblclick()
  await expect(cards.first()).toContainText('处理中...')
  await expect(cards.last().getByRole('button', { name: '通过' })).toBeDisabled()
  decide()
  await says(page, '已拒绝转单')
  await expect(cards).toHaveCount(others.length)
  await expect(cards.first().getByRole('button', { name: '通过' })).toBeEnabled()
  expect(newest.status).toBe(2)
  expect(server.requests.of('personalStoreTransferRecord/audit')).toHaveLength(1)
})
