import type { Page } from '@playwright/test'
import { groupGoods } from '../server/groupBuy/goods'
import { groupBuyNamed, groupBuys } from '../server/groupBuy/groupBuys'
import { boxedGroupBuy } from '../server/groupBuy/sampleBoxes'
import { circles } from '../server/society/circles'
import { stallGoods } from '../server/stall/goods'
import { stallNamed } from '../server/stall/stalls'
import { storeGoods } from '../server/store/goods'
import { storeNamed } from '../server/store/stores'
import { button, me, says, topButton } from './support/steps'
import { expect, test } from './support/test'

const leader = '13800138003'
const question = (page: Page) => page.getByText('修改还没有保存，确定放弃吗？')
const mayHold = (page: Page) => page.getByText('刚才的提交没有收到回复，可能已经生效。修改还没有保存，确定放弃吗？')
const stillSending = (page: Page) => page.getByText('正在提交，离开后仍会生效')

/** Above the home tab, so that there is a page to go back to. */
async function openAbove(page: Page, address: string) {
  await expect(page).toHaveURL(/home\/index/)
  await page.evaluate((hash) => (location.hash = hash), `#${address}`)
}

test('whatever is on sale is left without a question, unless it has been changed', async ({ openPhone, server }) => {
  const { db } = server
  const boxed = groupBuyNamed(db, boxedGroupBuy)
  const stall = stallNamed(db, '林小满的抽屉')
  const store = storeNamed(db, '旧书角')
  const id = (rows: { id: number }[]) => rows[0]!.id
  const gifts = db(groupGoods).filter(({ shopId, gift }) => shopId === 1 && gift === 1)
  const boxedGoods = db(groupGoods).filter(({ shopId }) => shopId === boxed.id)
  const ofStall = db(stallGoods).filter(({ shopId }) => shopId === stall.id)
  const ofStore = db(storeGoods).filter(({ shopId }) => shopId === store.id)
  const editors: Record<string, [address: string, field: string][]> = {
    [leader]: [
      ['/pages/EditGrop/index?groupId=1', '添加公告'],
      ['/pages/GroupCommodity/EditProduct?id=7&grouponId=1', '价格'],
      // Its price goes by itself, as soon as the editor opens.
      [`/pages/GroupCommodity/EditProduct?id=${id(gifts)}&grouponId=1`, '商品名称'],
    ],
    13800138009: [
      [`/pages/gPriceAdjustedGoods/EditAdjustedProduct?id=${id(boxedGoods)}&groupId=${boxed.id}`, '商品名称'],
    ],
    [me]: [
      [`/pages/EditStall/index?stallId=${stall.id}`, '添加公告'],
      [`/pages/EditStore/index?shopId=${store.id}`, '添加公告'],
      [`/pages/Products/EditProduct?id=${id(ofStall)}`, '库存'],
      [`/pages/StoreProducts/EditProduct?id=${id(ofStore)}&shopId=${store.id}`, '价格'],
    ],
  }
  for (const [as, pages] of Object.entries(editors)) {
    const page = await openPhone({ as })
    for (const [address, name] of pages) {
      const field = page.getByRole('textbox', { name }).last()
      await openAbove(page, address)
      await expect(field).toBeEditable()
      await page.goBack()
      await openAbove(page, address)
      const before = await field.inputValue()
      await field.fill('7')
      await page.goBack()
      await expect(question(page), address).toBeVisible()
      await button(page, '取消').last().click()
      await expect(question(page)).toHaveCount(0)
      await expect(field).toHaveValue(/^7/)
      // "18" is "18.00" as soon as the field is left.
      await field.fill(before.replace(/\.00$/, ''))
      await page.goBack()
      await expect(page, address).toHaveURL(/home\/index/)
    }
  }
})

test('what was changed in a group-buy is dropped by “取消” and by whoever says so, and by nobody else', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: leader })
  const address = '/pages/EditGrop/index?groupId=1'
  const title = page.getByRole('textbox', { name: '标题' })
  const change = async (text: string) => {
    await openAbove(page, address)
    await title.fill(text)
  }
  await change('星海徽章，最后三天')
  await button(page, '取消').click()
  await change('星海徽章，最后两天')
  await page.goBack()
  await expect(question(page)).toBeVisible()
  await page.goBack()
  await expect(question(page)).toHaveCount(0)
  await expect(title).toHaveValue('星海徽章，最后两天')
  await topButton(page, '返回').click()
  await button(page, '确定').click()

  // Pictures and all, the description is as it came.
  await openAbove(page, address)
  await page.getByLabel('图文详情').focus()
  await page.keyboard.type('1')
  await page.keyboard.press('Backspace')
  await page.goBack()

  // The question goes once there is nothing to lose.
  await change('星海徽章，最后一天')
  const goOn = server.faults.hold({ path: 'groupon/update' })
  await button(page, '保存修改').click()
  await button(page, '取消').click()
  await expect(stillSending(page)).toBeVisible()
  goOn()
  await says(page, '保存成功')
  await expect(page).toHaveURL(/home\/index/)
  await expect(stillSending(page)).toHaveCount(0)
  expect(groupBuyNamed(server.db, '星海徽章，最后一天').id).toBe(1)
})

for (const { what, address, field, save, read, update } of [
  {
    what: 'a group-buy',
    address: '/pages/EditGrop/index?groupId=1',
    field: '标题',
    save: '保存修改',
    read: 'groupon/getOne',
    update: 'groupon/update',
  },
  {
    what: 'a goods',
    address: '/pages/GroupCommodity/EditProduct?id=7&grouponId=1',
    field: '商品名称',
    save: '保存',
    read: 'grouponGoodsMaster/getOne',
    update: 'grouponGoodsMaster/update',
  },
  {
    what: 'the shelf',
    address: '/pages/GroupCommodity/index?groupId=1',
    field: '商品名',
    save: undefined,
    read: 'grouponGoodsMaster/getOne',
    update: 'grouponGoodsMaster/update',
  },
]) {
  test(`what was saved in ${what} arrives, however soon its page is left`, async ({ openPhone, server }) => {
    const page = await openPhone({ as: leader })
    const change = async (text: string) => {
      await openAbove(page, address)
      await page.getByLabel(field).first().fill(text)
    }
    const saveAndLeave = async () => {
      if (save) await button(page, save).click()
      await topButton(page, '返回').click()
      await expect(stillSending(page)).toBeVisible()
      await button(page, '离开').click()
      await expect(page).toHaveURL(/home\/index/)
    }
    await change('最后三天')
    const goOn = server.faults.hold({ path: read })
    await saveAndLeave()
    expect(server.requests.of(update)).toHaveLength(0)
    goOn()
    await expect.poll(() => server.requests.of(update)).toHaveLength(1)

    await change('最后两天')
    const arrive = server.faults.hold({ path: update, drop: 'answer' })
    await saveAndLeave()
    arrive()
    await says(page, '刚才的提交可能没有成功，请检查')
    expect(server.requests.of(update)).toHaveLength(2)
  })
}

test('whoever waits is asked whether the changes of somebody else may go, and nobody who has left', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: leader })
  await openAbove(page, '/pages/EditGrop/index?groupId=1')
  await page.getByRole('textbox', { name: '添加公告' }).fill('改到周六')
  server.db(groupBuys).find(1)!.notice = '改到周日'
  const mayReplace = page.getByText('该内容刚被他人修改，仍要覆盖吗？')
  const saveAndGoBack = async () => {
    const goOn = server.faults.hold({ path: 'groupon/getOne' })
    await button(page, '保存修改').click()
    await topButton(page, '返回').click()
    await expect(stillSending(page)).toBeVisible()
    return goOn
  }
  const answer = await saveAndGoBack()
  answer()
  await expect(mayReplace).toBeVisible()
  await button(page, '取消').last().click()

  const goOn = await saveAndGoBack()
  await button(page, '离开').click()
  await expect(page).toHaveURL(/home\/index/)
  goOn()
  await says(page, '刚才的提交可能没有成功，请检查')
  await expect(mayReplace).toHaveCount(0)
})

test('a goods that was refused is not dropped, and one that is sold in specifications by now has nothing to lose', async ({
  openPhone,
  server,
}) => {
  const gift = server.db(stallGoods).filter((row) => row.name === '小熊贴纸')[0]!
  const page = await openPhone({ as: me })
  const address = `/pages/Products/EditProduct?id=${gift.id}`
  const openSpecifications = () => page.getByRole('button', { name: /^规格/ }).click()
  await openAbove(page, address)
  const isGift = page.getByRole('checkbox', { name: '设为赠品' })
  await isGift.click()
  await openSpecifications()
  await expect(button(page, '+添加规格')).toBeVisible()
  await page.goBack()
  await isGift.click()
  await page.goBack()
  await expect(page).toHaveURL(/home\/index/)
  await openAbove(page, address)
  // What has never left the phone is typed back for good.
  const stock = page.getByLabel('库存')
  const before = await stock.inputValue()
  await stock.fill('7')
  server.faults.add({ path: 'boothGoodsMaster/getOne', drop: true })
  await button(page, '保存').click()
  await says(page, '网络中断')
  await stock.fill(before)
  await page.goBack()
  await expect(page).toHaveURL(/home\/index/)
  await openAbove(page, address)
  const name = page.getByLabel('商品名称')
  await name.fill('小熊贴纸 违规')
  server.faults.add({ path: 'boothGoodsMaster/update', message: '名称含有违规内容' })
  await button(page, '保存').click()
  await says(page, '名称含有违规内容')
  await page.goBack()
  await expect(question(page)).toBeVisible()
  await button(page, '取消').click()
  await name.fill('小熊贴纸')

  // Typed back it is still what the server may have taken.
  await stock.fill('7')
  server.faults.add({ path: 'boothGoodsMaster/update', drop: 'answer' })
  await button(page, '保存').click()
  await says(page, '网络中断')
  await stock.fill(before)
  await page.goBack()
  await expect(mayHold(page)).toBeVisible()
  await button(page, '取消').click()

  await isGift.click()
  await page.getByLabel('价格').fill('18')
  await openSpecifications()
  await button(page, '+添加规格').click()
  await says(page, '添加成功')
  await page.goBack()
  await expect(page.locator('.goods-head input')).toHaveCount(0)
  await page.goBack()
  await expect(page).toHaveURL(/home\/index/)
})

test('a circle keeps what was written into it until somebody drops it or it is saved', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: me })
  await openAbove(page, '/pages/circle/CreatedCircle?id=1')
  const introduce = async (text: string) => {
    await page.getByRole('button', { name: /^圈子简介/ }).click()
    await page.getByPlaceholder('请输入社团简介').fill(text)
    await button(page, '确认').click()
  }
  const { introduction: before } = server.db(circles).find(1)!
  await introduce('只约周末')
  await page.goBack()
  await expect(question(page)).toBeVisible()
  await button(page, '取消').click()
  await introduce(before)
  await page.goBack()
  await expect(page).toHaveURL(/home\/index/)

  await openAbove(page, '/pages/circle/CreatedCircle?id=1')
  await introduce('只约周末')
  await page.getByRole('checkbox').click()
  server.faults.add({ path: 'circleGroup/update', drop: 'answer' })
  await button(page, '更新资料').click()
  await says(page, '网络中断')
  await introduce(before)
  await page.goBack()
  await expect(mayHold(page)).toBeVisible()
})
