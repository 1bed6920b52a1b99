import type { RunningServer } from '../server'
import { takeStock } from '../server/commerce/stock'
import { groupBuyNamed } from '../server/groupBuy/groupBuys'
import { stallCatalogue } from '../server/stall/catalogue'
import { stallGifts, stallGoods } from '../server/stall/goods'
import { stallNamed, stalls } from '../server/stall/stalls'
import { fetchSession, writeStorage } from './support/browser'
import {
  addPicture,
  button,
  goodsCards,
  pause,
  says,
  scrollUntil,
  sellFirstGoods,
  settled,
  topButton,
} from './support/steps'
import { expect, test } from './support/test'

const seller = '13800138000'
const leader = '13800138003'

const goodsNamed = (server: RunningServer, name: string) => server.db(stallGoods).filter((row) => row.name === name)[0]!
const stallId = (server: RunningServer, title = '林小满的抽屉') => stallNamed(server.db, title).id

test('a stall opens within four pages, once, however lines and thumbs behave', async ({
  openPhone,
  server,
  expectedErrors,
}) => {
  expectedErrors.push(/ERR_EMPTY_RESPONSE/)
  const before = server.db(stalls).all().length
  const owner = '13800138015'
  const page = await openPhone({
    as: owner,
    address: '/pages/CreateStall/index',
    // They have come of age since this phone last heard of them.
    async prepare(context) {
      const { userInfo } = await fetchSession(server.url, owner)
      await writeStorage(context, server.url, { userInfo: { ...userInfo, adult: false } })
    },
  })
  await page.getByRole('button', { name: /普通摊位/ }).click()
  await button(page, '下一步').click()
  await says(page, '请填写标题')
  await page.getByPlaceholder('请输入摊位名称').fill('阿圆的圆桌')
  await button(page, '下一步').click()
  await says(page, '请上传至少一张图片')
  await addPicture(page, '添加图片')
  await expect(page.getByRole('button', { name: '查看第1张图片' })).toBeVisible()
  server.faults.add({ path: 'booth/add', delay: 1000, drop: 'answer' })
  await button(page, '下一步').dblclick()
  await says(page, '网络中断')
  await button(page, '下一步').click()
  await topButton(page, '去添加制品').click()
  expect(server.requests.of('booth/add')).toHaveLength(1)

  await pause(page)
  await topButton(page, '添加制品').dblclick()
  const card = goodsCards(page)
  await expect(card).toHaveCount(1)
  await sellFirstGoods(page, { name: '圆圆徽章', price: '18', stock: '20' })

  await topButton(page, '下一步').click()
  await topButton(page, '创建摊位').click()
  await says(page, '请同意发布摆摊须知')
  await page.getByRole('checkbox', { name: '已阅读并同意' }).click()
  await topButton(page, '创建摊位').click()
  await says(page, '请选择收款方式')
  await page.getByText('收款方式').last().click()
  await expect(page.getByRole('radio', { name: '个人收款' })).toBeEnabled()
  await page.getByRole('radio', { name: '平台收款' }).click()
  await button(page, '确定').click()

  // Published, but nobody heard of it: the page looks, and finds the stall open.
  server.faults.add({ path: 'booth/publish', drop: 'answer', times: Infinity })
  await topButton(page, '创建摊位').click()
  await says(page, '发布成功')
  await expect(page).toHaveURL(/StallOrderdetails/)
  const [created, ...more] = server.db(stalls).all().slice(before)
  expect(more).toEqual([])
  expect(created).toMatchObject({ title: '阿圆的圆桌', status: 2, paymentType: 1 })
  expect(server.db(stallCatalogue.categories).filter(({ shopId }) => shopId === created!.id)).toHaveLength(1)
  expect(server.db(stallGoods).filter(({ shopId }) => shopId === created!.id)).toMatchObject([
    { name: '圆圆徽章', price: 1800, residue: 20, status: 1 },
  ])
  // Whoever has published it is done with its settings.
  await expect(page.getByRole('heading', { name: /阿圆的圆桌/ })).toBeVisible()
  await topButton(page, '返回').click()
  await expect(page).toHaveURL(/CreateStall/)
})

test('what is sold out stays so, and numbers end as they may be', async ({ openPhone, server }) => {
  const page = await openPhone({ as: seller, address: `/pages/Products/index?stallId=${stallId(server)}` })
  const soldOut = goodsCards(page).nth(1).getByLabel('库存')
  await expect(soldOut).toHaveValue('0')
  await soldOut.focus()
  await soldOut.blur()
  const badge = goodsCards(page).first()
  const typed = async (label: string, text: string) => {
    await badge.getByLabel(label).fill('')
    await badge.getByLabel(label).pressSequentially(text)
    await badge.getByLabel(label).blur()
    return badge.getByLabel(label).inputValue()
  }
  expect(await typed('库存', '12.7')).toBe('12')
  expect(await typed('库存', '0')).toBe('1')
  expect(await typed('价格', '.5')).toBe('0.50')
  expect(await typed('价格', '1..2.345')).toBe('1.23')
  await expect.poll(() => goodsNamed(server, '星空徽章')).toMatchObject({ price: 123, residue: 1 })
  expect(goodsNamed(server, '樱花胶带').residue).toBe(0)

  // Nobody pays it, but its seller may note what a gift is worth.
  const gift = goodsCards(page).filter({ has: page.locator('[aria-label="价格"][value=""]') })
  await scrollUntil(gift, 1)
  await gift.getByLabel('价格').fill('3')
  await page.keyboard.press('Enter')
  await expect.poll(() => goodsNamed(server, '小熊贴纸').price).toBe(300)
})

test('a tag may be picked twice, and a stall loses both with one tap', async ({ openPhone, server }) => {
  const groupBuy = groupBuyNamed(server.db, '月海挂件拼团')
  const page = await openPhone({ as: leader, address: `/pages/EditGrop/index?groupId=${groupBuy.id}` })
  const chips = page.getByRole('button', { name: '移除标签 返图' })
  for (const [address, left] of [
    [undefined, 1],
    ['/pages/CreateStall/StallFrom?type=0', 0],
  ] as const) {
    if (address) await page.evaluate((hash) => (location.hash = hash), `#${address}`)
    for (const count of [1, 2]) {
      await topButton(page, '#标签').click()
      await topButton(page, '返图').click()
      await expect(chips).toHaveCount(count)
    }
    await chips.first().click()
    await expect(chips).toHaveCount(left)
  }
})

test('who collects is confirmed where nobody knows what may be chosen, and not where nothing may', async ({
  openPhone,
  server,
}) => {
  const config = 'systemConfig/get'
  server.faults.add({ path: config, message: '忙不过来了', times: Infinity })
  const page = await openPhone({ as: seller, address: `/pages/StallSettings/index?stallId=${stallId(server)}` })
  const choose = () => page.getByText('收款方式').last().click()
  await choose()
  await button(page, '确定').click()
  await expect(page.locator('.app-popup-mask')).toBeHidden()

  server.faults.clear()
  Object.assign(server.db(stalls).find(stallId(server))!, {
    paymentType: 0,
    payTypeOne: goodsNamed(server, '小熊贴纸').filePath,
  })
  server.faults.add({ path: config, body: { success: true, data: { boothCollectionType: 9 } }, times: Infinity })
  await page.reload()
  await choose()
  await expect(button(page, '确定')).toBeDisabled()
  await expect(page.getByRole('button', { name: '查看第1张图片' })).toBeVisible()
  await expect(page.getByRole('button', { name: /添加图片|删除第/ })).toHaveCount(0)
})

test('each goods stands once, also where only a part of the list has been read', async ({ openPhone, server }) => {
  const page = await openPhone({ as: seller, address: `/pages/Products/index?stallId=${stallId(server)}` })
  const names = () => goodsCards(page).getByLabel('商品名').evaluateAll((fields) => fields.map((field) => (field as HTMLInputElement).value)) // prettier-ignore
  await page.getByRole('tab', { name: '明信片' }).first().click()
  await goodsCards(page).first().getByRole('button', { name: '下架' }).click()
  await button(page, '确定').click()
  await expect(goodsCards(page)).toHaveCount(1)
  await page.getByRole('tab', { name: '待上架' }).click()
  await page.locator('.panel:not([inert])').getByRole('tab', { name: '明信片' }).click()
  await expect(goodsCards(page)).toHaveCount(7)

  await page.getByRole('tab', { name: '已上架' }).click()
  await page.locator('.panel:not([inert])').getByRole('tab', { name: '贴纸' }).click()
  // Turning panels take no taps.
  await expect(goodsCards(page).first().getByLabel('商品名')).toHaveValue('草莓贴纸')
  await pause(page)
  await goodsCards(page).nth(1).getByRole('button', { name: '复制' }).click()
  await scrollUntil(goodsCards(page), 26)
  expect((await names()).at(-1)).toBe('桃子贴纸')
  expect(new Set(await names()).size).toBe(25)
})

test('a batch tells what was chosen, changes all or none, and is looked at after a lost answer', async ({
  openPhone,
  server,
  expectedErrors,
}) => {
  expectedErrors.push(/ERR_EMPTY_RESPONSE/)
  const { categoryId } = goodsNamed(server, '草莓贴纸')
  const page = await openPhone({
    as: seller,
    address: `/pages/Products/BatchPage?stallId=${stallId(server)}&status=1&typeId=${categoryId}`,
  })
  const change = async (way: string, value: string) => {
    await page.getByRole('button', { name: /价格/ }).first().click()
    await page.getByRole('radio', { name: way, exact: true }).click()
    await page.getByRole('textbox', { name: new RegExp(way === '改价格' ? '改为' : `上${way}`) }).fill(value)
    await button(page, '确定').click()
  }
  const send = async () => {
    await button(page, '确认').click()
    await topButton(page, '确定').click()
  }
  const prices = () => [...new Set(server.db(stallGoods).filter((row) => row.categoryId === categoryId).map(({ price }) => price))] // prettier-ignore

  await scrollUntil(page.locator('.ticked-goods-card'), 25)
  await page.getByRole('checkbox', { name: '全选' }).click()
  await change('加', '0.1')
  await expect(page.getByRole('button', { name: /全部价格加/ })).toBeVisible()
  await send()
  await says(page, '修改成功')
  expect(prices()).toEqual([30])

  await page.getByRole('checkbox', { name: '全选' }).click()
  await change('减', '5')
  await send()
  await says(page, '「草莓贴纸」的价格不能低于0')
  expect(prices()).toEqual([30])

  server.faults.add({ path: 'boothGoodsMaster/batchUpdate', drop: 'answer', times: Infinity })
  await change('加', '5')
  await send()
  await says(page, '网络异常，请先确认是否已修改')
  // The browser may have sent it again by itself: what shows is what holds.
  const [price = 0] = prices()
  expect(price).toBeGreaterThanOrEqual(530)
  await expect(page.getByText(`¥${(price / 100).toFixed(2)}`).first()).toBeVisible()
  await expect(page.getByRole('checkbox', { name: '全选' })).not.toBeChecked()
})

test('the editor keeps the category, what was sold, and no price for a gift', async ({ openPhone, server }) => {
  const { id, categoryId } = goodsNamed(server, '草莓贴纸')
  const page = await openPhone({ as: seller, address: `/pages/Products/EditProduct?id=${id}` })
  await page.getByRole('button', { name: /^分类/ }).click()
  await button(page, '添加分类').click()
  await page.getByPlaceholder('请输入分类名称').fill('会在黑夜里发光的贴纸们')
  await topButton(page, '确定').click()
  await says(page, '分类名称不能超过10个字')
  await topButton(page, '取消').click()
  await topButton(page, '确定').click()
  await page.getByLabel('商品名称').fill('草莓贴纸 新版')
  takeStock(server.db(stallGoods).find(id)!, 4)
  await page.getByRole('checkbox', { name: '设为赠品' }).click()
  await expect(page.getByLabel('价格')).toHaveValue('')
  await page.getByRole('checkbox', { name: '设为赠品' }).click()
  await page.getByLabel('起购').fill('0')
  await page.getByLabel('起购').blur()
  await expect(page.getByLabel('起购')).toHaveValue('1')
  await page.getByLabel('起购').fill('2')
  await button(page, '保存').click()
  await says(page, '起购限购必须同时存在')
  await page.getByLabel('限购').fill('5')
  await button(page, '保存').click()
  await says(page, '请填写价格')
  await expect(page.getByLabel('价格')).toHaveValue('')
  await page.getByLabel('价格').fill('6')
  await button(page, '保存').click()
  await says(page, '保存成功')
  expect(server.db(stallGoods).find(id)).toMatchObject({
    categoryId,
    residue: 26,
    sold: 4,
    price: 600,
    gift: 0,
    name: '草莓贴纸 新版',
    initialQuantity: 2,
    limitQuantity: 5,
  })
})

test('what was a gift can be sold in specifications at once, and looking at them changes nothing', async ({
  openPhone,
  server,
}) => {
  const gift = server.db(stallGoods).filter((row) => row.shopId === stallId(server) && row.gift === 1)[0]!
  // Its seller may have noted what it is worth.
  gift.price = 500
  const rules = () => server.db(stallGifts).filter(({ goodsId }) => goodsId === gift.id).length
  const page = await openPhone({ as: seller, address: `/pages/Products/EditProduct?id=${gift.id}` })
  await page.getByRole('checkbox', { name: '设为赠品' }).click()
  await page.getByRole('button', { name: /^规格/ }).click()
  await expect(button(page, '+添加规格')).toBeVisible()
  expect([gift.gift, gift.status, rules()]).toEqual([1, 1, 1])
  await button(page, '+添加规格').click()
  await says(page, '添加成功')
  // Neither given away nor sold for nothing.
  expect([gift.gift, gift.status, rules()]).toEqual([0, 2, 0])
  await page.locator('.specification-item').getByLabel('价格').fill('12')
  await page.goBack()
  await says(page, '已下架，请重新上架')
  await expect(page.locator('.goods-head')).toContainText('12.00')
  await topButton(page, '立即上架').click()
  await says(page, '上架成功')
  expect(gift).toMatchObject({ gift: 0, status: 1 })
})

test('a gift rule is never lost to a refusal or to a slow answer', async ({ openPhone, server }) => {
  const id = stallId(server)
  const rules = () => server.db(stallGifts).filter(({ shopId }) => shopId === id)
  server.faults.add({ path: 'booth/getOne', delay: 700 })
  server.faults.add({ path: 'boothGift/select', message: '系统繁忙', times: 2 })
  const page = await openPhone({ as: seller, address: `/pages/EditStall/index?stallId=${id}` })
  await page.getByText('满赠设置').click()
  await expect(page.getByRole('radio', { name: '无' })).toBeChecked()
  await button(page, '确定').click()
  await expect(page.getByText('满50元，赠送')).toBeVisible()
  await page.getByLabel('赠送金额').fill('007.5')
  await page.getByLabel('赠送金额').blur()
  await expect(page.getByLabel('赠送金额')).toHaveValue('7')
  server.faults.add({ path: 'boothGift/add', message: '赠品已下架' })
  await button(page, '确定').click()
  await says(page, '赠品已下架')
  await expect.poll(rules).toMatchObject([{ giftCondition: 50 }])
  await button(page, '确定').click()
  await expect(page.getByText('满7元，赠送')).toBeVisible()
  expect(rules()).toMatchObject([{ giftCondition: 7 }])

  await page.getByRole('button', { name: /^满赠设置/ }).click()
  server.faults.add({ path: 'boothGift/add', drop: true, times: 2 })
  await button(page, '确定').click()
  await says(page, '满赠可能已失效，请重新设置')
  expect(rules()).toEqual([])
})

test('whoever goes back in the middle of a save has one draft', async ({ openPhone, server }) => {
  const before = server.db(stalls).all().length
  const page = await openPhone({ as: seller })
  for (const [path, answer, drafts] of [
    ['booth/selectDraft', '离开', 1],
    ['booth/add', '继续等待', 2],
  ] as const) {
    await expect(page).toHaveURL(/home/)
    await page.goto('/#/pages/CreateStall/StallFrom?type=0')
    const goOn = server.faults.hold({ path })
    const asked = page.waitForRequest(new RegExp(path))
    await button(page, '存草稿').click()
    await asked
    await page.goBack()
    await button(page, answer).click()
    goOn()
    await settled(asked)
    await expect(page).toHaveURL(/home/)
    expect(server.db(stalls).all()).toHaveLength(before + drafts)
  }
})

test('a price typed last is saved before its page is left, or asked about', async ({ openPhone, server }) => {
  const page = await openPhone({ as: seller, address: `/pages/Products/index?stallId=${stallId(server)}` })
  server.faults.add({ path: 'boothGoodsMaster/update', message: '系统繁忙', times: Infinity })
  await goodsCards(page).first().getByLabel('价格').fill('20')
  // What failed stays the page's business, also when its card is out of sight; and no batch may pass it.
  await button(page, '批量').click()
  await says(page, '系统繁忙')
  await expect(button(page, '未保存，点击重试')).toBeVisible()
  await page.locator('.panel:not([inert]) .categories').getByRole('tab').nth(1).click()
  await page.locator('.panel:not([inert])').getByRole('button', { name: '编辑分类' }).first().click()
  await expect(page).toHaveURL(/EditCategory/)
  await page.goBack()
  await button(page, '返回').click()
  await expect(page.getByText('有修改还没有保存，确定离开吗？')).toBeVisible()
  server.faults.clear()
  await button(page, '继续编辑').click()
  await button(page, '下一步').click()
  await expect(page).toHaveURL(/StallSettings/)
  expect(goodsNamed(server, '星空徽章').price).toBe(2000)

  // Once it has arrived, there is nothing to ask any more.
  await page.goBack()
  const goOn = server.faults.hold({ path: 'boothGoodsMaster/update' })
  await goodsCards(page).first().getByLabel('价格').fill('21')
  await button(page, '返回').click()
  await expect(page.getByText('正在提交，离开后仍会生效')).toBeVisible()
  goOn()
  await expect(page).toHaveURL(/home/)
})

test('the second half of a double tap on “保存” hits nothing on the page beneath', async ({ openPhone, server }) => {
  const page = await openPhone({ as: seller, address: `/pages/Products/index?stallId=${stallId(server)}` })
  await goodsCards(page).first().getByRole('button', { name: '编辑' }).click()
  const save = topButton(page, '保存')
  const { x, y } = (await save.boundingBox())!
  const hit = page.evaluate(
    ([left, top]) =>
      new Promise((resolve) => {
        const look = () => resolve(document.elementFromPoint(left! + 9, top! + 9)?.closest('button')?.textContent)
        addEventListener('popstate', () => setTimeout(look, 50))
      }),
    [x, y],
  )
  await save.click()
  expect(await hit).toBeUndefined()
  await button(page, '下一步').click()
  await expect(page).toHaveURL(/StallSettings/)
})

test('a copy is a stall of its own, and waits among the drafts', async ({ openPhone, server }) => {
  const page = await openPhone({ as: seller, address: '/pages/CreateStall/CopyStall' })
  await page.getByRole('tab', { name: '开摊中' }).click()
  await page.locator('.content-list-item', { hasText: '林小满的抽屉' }).getByRole('button').click()
  await expect(page.getByRole('textbox', { name: '标题' })).toHaveValue('林小满的抽屉')
  const copy = server.db(stalls).all().at(-1)!
  const [rule] = server.db(stallGifts).filter(({ shopId }) => shopId === copy.id)
  expect(server.db(stallGoods).find(rule!.goodsId)).toMatchObject({ shopId: copy.id, name: '小熊贴纸' })
  await page.goBack()
  await button(page, '不保存').click()
  await expect(page).toHaveURL(/CopyStall/)

  await page.goto('/#/pages/CreateStall/draftbox')
  const row = page.locator('.draft-list .content-list-item', { hasText: '林小满的抽屉' })
  await row.getByRole('button', { name: '删除' }).click()
  await button(page, '确定').click()
  await expect(row).toHaveCount(0)
  expect(server.db(stalls).find(copy.id)).toBeUndefined()
  expect(stallNamed(server.db, '林小满的抽屉')).toMatchObject({ status: 2 })
})

test('helpers do what they were made helpers for', async ({ openPhone, server }) => {
  const id = stallId(server)
  const page = await openPhone({ as: seller, address: `/pages/StallSettings/StallAdminSettings?stallId=${id}` })
  const row = page.locator('li', { hasText: '小鹿' })
  await row.getByRole('button', { name: '添加' }).click()
  await page.getByRole('checkbox', { name: '编辑商品' }).click()
  await button(page, '确定').last().click()
  await topButton(page, '确定').click()
  await expect(row.getByRole('button', { name: '移除' })).toBeVisible()
  await page.locator('li', { hasText: '小明明' }).getByRole('button', { name: '添加' }).click()
  await expect(page.getByRole('checkbox', { checked: true })).toHaveCount(0)

  const helper = await openPhone({ as: '13800138010', address: `/pages/Products/index?stallId=${id}&edit=1` })
  const price = goodsCards(helper).first().getByLabel('价格')
  await price.fill('35')
  await price.blur()
  await expect.poll(() => goodsNamed(server, '星空徽章').price).toBe(3500)
  await helper.goto(`/#/pages/EditStall/index?stallId=${id}`)
  await button(helper, '保存编辑').click()
  await says(helper, '无操作权限')
})
