import type { Page } from '@playwright/test'
import { freightChoices, postageTemplates } from '../server/commerce/freight'
import { groupBuyNamed } from '../server/groupBuy/groupBuys'
import { groupBuyState } from '../src/utils/codes'
import { serverTimeText } from '../src/utils/serverTime'
import { button, says, topButton } from './support/steps'
import { expect, test } from './support/test'

const leader = '13800138003'
const helper = '13800138004'

async function openFreight(page: Page) {
  await page.getByRole('button', { name: '设置运费' }).click()
  await expect(page).toHaveURL(/ShippingTemplate\/index/)
}
const card = (page: Page, name: string) => page.locator('.template-card', { hasText: name }).last()

test('nothing is said to be set while it is unknown what applies, and one choice is made of many taps', async ({
  openPhone,
  server,
}) => {
  const choice = () =>
    server.db(freightChoices).filter(({ ownerId }) => ownerId === 4).map(({ templateId }) => templateId) // prettier-ignore
  server.faults.add({ path: 'grouponOwnerPostageTemplate/selectByUserId', message: '忙不过来了', times: Infinity })
  const page = await openPhone({ as: leader, address: '/pages/MyGroupPage/index' })
  await button(page, '切换管理').click()
  await openFreight(page)
  await topButton(page, '确定').click()
  await expect.poll(() => server.requests.of('grouponOwnerPostageTemplate/selectByUserId').length).toBe(2)
  await expect(page.getByRole('dialog')).toHaveCount(0)

  server.faults.clear()
  await card(page, '江浙沪').click()
  server.faults.add({ path: 'grouponOwnerPostageTemplate/update', delay: 500 })
  await topButton(page, '确定').click()
  await expect(page.getByText('是否确定要使用该模板？')).toBeVisible()
  await topButton(page, '确定').dblclick()
  await says(page, '设置成功')
  await expect(page).toHaveURL(/MyGroupPage/)
  expect(server.requests.of('grouponOwnerPostageTemplate/update')).toHaveLength(1)
  expect(choice()).toEqual([2])

  await openFreight(page)
  const near = card(page, '江浙沪').getByRole('radio')
  await expect(near).toBeChecked()
  await card(page, '江浙沪').getByRole('button', { name: '删除' }).click()
  await topButton(page, '确定').click()
  await says(page, '该模板正在使用，不能删除')
  await near.click()
  await topButton(page, '确定').click()
  await expect(page.getByText('是否确定不使用模板,所有商品将默认包邮')).toBeVisible()
  await topButton(page, '确定').click()
  await expect(page).toHaveURL(/MyGroupPage/)
  expect(choice()).toEqual([])
})

test('one amount is changed and all other freight rules stay, also after a bad start', async ({
  openPhone,
  server,
}) => {
  const template = server.db(postageTemplates).find(3)!
  const before = structuredClone(template)
  server.faults.add({ path: 'postageTemplate/getOne', message: '忙不过来了' })
  const page = await openPhone({ as: leader, address: '/pages/ShippingTemplate/AddTemplate?id=3&name=按件' })
  await expect(button(page, '重新加载')).toBeVisible()
  await expect(button(page, '保存')).toHaveCount(0)
  await button(page, '重新加载').click()

  const amounts = page.getByLabel('运费', { exact: true })
  await expect(amounts).toHaveCount(2)
  await amounts.first().fill('')
  await button(page, '保存').click()
  await says(page, '请填写所有运费')
  await amounts.first().fill('3.255')
  server.faults.add({ path: 'postageTemplate/update', delay: 300 })
  await button(page, '保存').dblclick()
  await says(page, '更新成功')
  expect(server.requests.of('postageTemplate/update')).toHaveLength(1)
  const [first, ...others] = before.charges
  expect(template).toEqual({ ...before, charges: [{ ...first, postage: 325 }, ...others] })
})

test('an amount without provinces is saved only by who knows that it charges nobody', async ({ openPhone, server }) => {
  const page = await openPhone({ as: leader, address: '/pages/ShippingTemplate/AddTemplate' })
  const saved = () => server.db(postageTemplates).filter(({ name }) => name === '到处都送')
  const asked = page.getByText('未选省市，不收运费，确定保存吗？')
  await page.getByLabel('模板名称').fill('到处都送')
  await page.getByLabel('运费', { exact: true }).fill('8')
  await button(page, '保存').click()
  await expect(asked).toBeVisible()
  await button(page, '取消').click()
  await expect(asked).toHaveCount(0)
  expect(saved()).toEqual([])

  // Free on purpose.
  await page.getByLabel('运费', { exact: true }).fill('0')
  await button(page, '保存').click()
  await says(page, '添加成功')
  expect(saved()).toHaveLength(1)
})

test('a province stands in one list of a template only, and is free again with its group', async ({ openPhone }) => {
  const page = await openPhone({ as: leader, address: '/pages/ShippingTemplate/AddTemplate' })
  const areas = page.getByRole('button', { name: /^省市区/ })
  const province = (name: string) => page.getByRole('checkbox', { name, exact: true })
  const free = (count: number) => expect(page.getByText(`未设置的${count}个省市默认为包邮`)).toBeVisible()
  await free(34)

  await areas.first().click()
  await province('东北地区').click()
  await province('上海市').click()
  await button(page, '确定').click()
  await expect(areas.first()).toContainText('辽宁省、吉林省、黑龙江省、上海市')
  await free(30)

  // What is dropped is dropped; what the group holds can't be barred.
  await areas.last().click()
  await expect(province('东北地区')).toBeDisabled()
  await province('华东地区').click()
  await page.locator('.app-popup-mask').click({ position: { x: 20, y: 20 } })
  await areas.last().click()
  await expect(province('华东地区')).not.toBeChecked()
  // All of them stand in the order of the list, whichever was tapped first.
  await province('云南省').click()
  await province('全选').click()
  await button(page, '确定').click()
  await expect(areas.last()).toContainText(/省市区北京市、天津市/)
  await free(0)

  await button(page, '删除这组运费规则').click()
  await free(4)
})

test('“全选” takes no province away while there are none to choose from', async ({ openPhone, server }) => {
  const template = server.db(postageTemplates).find(2)!
  const before = structuredClone(template)
  server.faults.add({ path: 'region/selectForPost', message: '忙不过来了', times: Infinity })
  const page = await openPhone({ as: leader, address: '/pages/ShippingTemplate/AddTemplate?id=2&name=江浙沪' })
  await page.getByRole('button', { name: /^省市区.*江苏省/ }).click()
  await page.getByRole('checkbox', { name: '全选' }).click()
  await button(page, '确定').click()
  await button(page, '保存').click()
  await says(page, '更新成功')
  expect(template).toEqual(before)
})

test('a running group-buy is edited while its leader takes it off the shelf', async ({ openPhone, server }) => {
  const groupBuy = groupBuyNamed(server.db, '月海挂件拼团')
  const { detail, startTime } = groupBuy
  const page = await openPhone({ as: helper, address: `/pages/ViewOrder/index?id=${groupBuy.id}` })
  await expect(page.locator('.group-item-car')).toContainText('月海挂件拼团')
  // The editor can't show the description yet: leaving it must not empty it.
  await page.route(/purify/, () => undefined)
  await page.evaluate((id) => (location.hash = `#/pages/EditGrop/index?groupId=${id}`), groupBuy.id)
  await expect(page.getByLabel('图文详情')).toBeEmpty()
  await page.getByLabel('图文详情').click()
  const title = page.getByRole('textbox', { name: '标题' })
  await title.fill('   ')
  await button(page, '保存修改').click()
  await says(page, '请填写标题')
  await title.fill('月海挂件拼团，补货了')

  // The opening is history; the end lies ahead.
  await page.getByText('开团日期').click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  groupBuy.status = groupBuyState.takenDown
  server.faults.add({ path: 'groupon/update', delay: 500 })
  await button(page, '保存修改').dblclick()
  await says(page, '保存成功')
  await expect(page).toHaveURL(/ViewOrder/)
  await expect(page.locator('.group-item-car')).toContainText('月海挂件拼团，补货了')
  expect(server.requests.of('groupon/update')).toHaveLength(1)
  expect(groupBuy).toMatchObject({ title: '月海挂件拼团，补货了', detail, startTime, status: groupBuyState.takenDown })
})

const yearOf = (moment: number) => Number(serverTimeText(moment).slice(0, 4))

test('a later opening takes an end before it along, and the next end lies behind it', async ({ openPhone, server }) => {
  const groupBuy = groupBuyNamed(server.db, '星海第四弹，先看柄图')
  const page = await openPhone({ as: leader, address: `/pages/EditGrop/index?groupId=${groupBuy.id}` })
  const year = page.getByRole('listbox', { name: '年' })
  const turnTo = (option: number) => year.getByRole('option', { name: `${option}年` }).click()
  const next = yearOf(groupBuy.startTime!) + 1
  await page.getByRole('button', { name: /^开团日期/ }).click()
  await expect(year.getByRole('option').first()).toHaveText(`${next - 1}年`)
  // At once: a busy phone takes a wheel that is still turning for one that rests.
  const turned = await year.evaluate((wheel) => {
    wheel.querySelectorAll('button')[1]!.click()
    return wheel.scrollTop
  })
  expect(turned).toBeGreaterThan(0)
  await button(page, '确定').click()
  await says(page, '截团日期已重置，请重新选择')
  const end = page.getByRole('button', { name: /^截团日期/ })
  await expect(end).toContainText('不设置默认长期开团')

  await end.click()
  await expect(year.getByRole('option').first()).toHaveText(`${next}年`)
  await turnTo(next + 1)
  await button(page, '确定').click()
  await button(page, '保存修改').click()
  await says(page, '保存成功')
  expect([groupBuy.startTime!, groupBuy.endTime!].map(yearOf)).toEqual([next, next + 1])
})

test('a picture that an iPhone pastes into the description reaches its buyers', async ({ openPhone, server }) => {
  const groupBuy = groupBuyNamed(server.db, '月海挂件拼团')
  const page = await openPhone({ as: helper, address: `/pages/EditGrop/index?groupId=${groupBuy.id}` })
  const editor = page.getByLabel('图文详情')
  await expect(editor).toContainText('月亮')
  await editor.focus()
  await page.evaluate(async () => {
    const picture = await new Promise<Blob | null>((resolve) => document.createElement('canvas').toBlob(resolve))
    document.execCommand('insertHTML', false, `<img src="${URL.createObjectURL(picture!)}">`)
  })
  await expect(editor.locator('img[src*="/app/files/"]')).toBeVisible()
  await button(page, '保存修改').click()
  await says(page, '保存成功')
  expect(groupBuy.detail).toMatch(/<img src="[^"]*\/app\/files\//)
})

test('a group-buy that has closed keeps its end, and all else that was written is saved', async ({
  openPhone,
  server,
}) => {
  const groupBuy = groupBuyNamed(server.db, '月海挂件拼团')
  const page = await openPhone({ as: helper, address: `/pages/EditGrop/index?groupId=${groupBuy.id}` })
  const end = page.getByRole('button', { name: /^截团日期/ })
  const title = page.getByRole('textbox', { name: '标题' })
  await title.fill('月海挂件，谢谢大家')
  await end.click()
  await button(page, '清除').click()
  await expect(end).toContainText('不设置默认长期开团')
  // It closes while its leader writes.
  const endTime = Math.floor(Date.now() / 1000) * 1000 - 60_000
  groupBuy.endTime = endTime
  await button(page, '保存修改').click()
  await says(page, '拼团已截团')
  await expect(end).toContainText(serverTimeText(endTime))
  await end.click()
  for (const choice of ['确定', '清除']) {
    await button(page, choice).click()
    await says(page, '拼团已截团')
  }
  await button(page, '保存修改').click()
  await says(page, '保存成功')
  expect(groupBuy).toMatchObject({ title: '月海挂件，谢谢大家', endTime })
})

test('a group-buy that has opened keeps its opening, and all else that was written is saved', async ({
  openPhone,
  server,
}) => {
  const groupBuy = groupBuyNamed(server.db, '星海第四弹，先看柄图')
  const page = await openPhone({ as: leader, address: `/pages/EditGrop/index?groupId=${groupBuy.id}` })
  const start = page.locator('.cell-row', { hasText: '开团日期' })
  await page.getByRole('textbox', { name: '标题' }).fill('星海第四弹，开啦')
  await start.click()
  await button(page, '清除').click()
  await expect(start).toContainText('不设置默认立即开团')
  // It opens while its leader writes.
  const startTime = Math.floor(Date.now() / 1000) * 1000 - 60_000
  groupBuy.startTime = startTime
  await button(page, '保存修改').click()
  await says(page, '已经开团，不能修改开团日期')
  await expect(start).toContainText(serverTimeText(startTime))
  await button(page, '保存修改').click()
  await says(page, '保存成功')
  expect(groupBuy).toMatchObject({ title: '星海第四弹，开啦', startTime })
})

test('figures that did not come are no zeros, and each reader is led to the goods page that is theirs', async ({
  openPhone,
  server,
}) => {
  const { id } = groupBuyNamed(server.db, '月海挂件拼团')
  server.faults.add({ path: 'grouponOrder/getStatisticData', message: '忙不过来了' })
  const address = `/pages/DataOverview/index?groupId=${id}`
  const page = await openPhone({ as: leader, address })
  const retry = button(page, '数据加载失败，点击重试')
  await expect(retry).toHaveCount(1)
  await expect(page.getByLabel('508.00')).toHaveText('508.00')
  await retry.click()
  await expect(page.locator('dl', { hasText: '总订单' })).toContainText('27')
  await button(page, '管理商品>').click()
  await expect(page).toHaveURL(/GroupCommodity\/index\?groupId=\d+&edit=1/)

  const ordersOnly = await openPhone({ as: '13800138005', address })
  await button(ordersOnly, '管理商品>').click()
  await expect(ordersOnly).toHaveURL(/GroupOrderdetails/)
})
