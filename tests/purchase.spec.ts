import type { Page } from '@playwright/test'
import type { RunningServer } from '../server'
import { cartLines } from '../server/commerce/cart'
import { coupons } from '../server/commerce/coupons'
import { groupGoods, groupSpecifications } from '../server/groupBuy/goods'
import { groupBuyNamed } from '../server/groupBuy/groupBuys'
import { groupOrders } from '../server/groupBuy/orders'
import { call } from '../server/testing'
import { shelf } from '../src/utils/codes'
import { button, connected, me, says, topButton } from './support/steps'
import { expect, test } from './support/test'

const badges = '/pages/GroupOrderdetails/index?groupId=1'
const goodsIn = (page: Page, name: string) => page.locator('.goods > .good-item', { hasText: name })
const sheet = (page: Page) => page.locator('.goods-sheet')
const take = (page: Page, name: string) => goodsIn(page, name).getByRole('button', { name: '加购' }).first().click()
const confirm = (page: Page) => sheet(page).getByRole('button', { name: '加购' }).click()
/** Those of the test itself; the sample ones are older. */
const myOrders = ({ db, clock }: RunningServer) =>
  db(groupOrders).filter(({ userId, time }) => userId === 1 && time > clock.now() - 55_000)

const payWith = (page: Page, outcome: string) => button(page, outcome).click()

test('four taps to an order, and the price is the same to the fen all the way', async ({ openPhone, server }) => {
  const page = await openPhone({ as: me, address: badges })
  await take(page, '流星徽章')
  await confirm(page)
  await says(page, '加购成功')
  await take(page, '月相徽章')
  await confirm(page)
  const bar = page.locator('.cart-bar')
  await expect(bar).toContainText('已选2个')
  await expect(bar).toContainText('¥0.30')

  await button(page, '提交购买').dblclick()
  await expect(page).toHaveURL(/OrderSettlement/)
  await expect(page.locator('.page-footer').last()).toContainText('¥0.30')
  await button(page, '确认购买').click()
  await payWith(page, '支付成功')
  await says(page, '支付成功')
  await expect(page).toHaveURL(/GroupAllOrders/)
  expect(myOrders(server)).toMatchObject([{ status: 1 }])
  await page.goBack()
  await expect(bar).toContainText('已选0个')
})

test('the second half of a double tap on a closing sheet orders nothing, also where nothing moves', async ({
  openPhone,
}) => {
  const page = await openPhone({ as: me, address: badges })
  await page.emulateMedia({ reducedMotion: 'reduce' })
  await take(page, '流星徽章')
  await confirm(page)
  await button(page, '提交购买').click()
  await page.getByRole('button', { name: '备注' }).click()
  await page.getByPlaceholder('请输入备注信息').fill('轻放')
  // Timed by the page itself: on a busy machine a real second tap would come too late.
  const beneath = await topButton(page, '确定').evaluate(async (sure: HTMLElement) => {
    const { right, top } = sure.getBoundingClientRect()
    sure.click()
    await new Promise((passed) => setTimeout(passed, 100))
    return document.elementFromPoint(right - 60, top + 20)?.className
  })
  expect(beneath).toContain('mask')
  await button(page, '确认购买').click()
  await payWith(page, '支付成功')
  await says(page, '支付成功')
})

test('from the first screen, one tap on a category shows its goods', async ({ openPhone }) => {
  const page = await openPhone({ as: me, address: badges })
  const last = page.getByRole('tab', { name: '立牌' })
  await expect(last).toBeInViewport({ ratio: 1 })
  await last.click()
  await expect(goodsIn(page, '银河立牌')).toBeInViewport({ ratio: 1 })
  await expect(last).toBeInViewport({ ratio: 1 })

  // The one that is chosen from the start leads there as well.
  await page.reload()
  await page.getByRole('tab', { name: '默认分类' }).click()
  await expect(goodsIn(page, '银河徽章')).toBeInViewport({ ratio: 1 })
})

test('a bundle is one thing, and what shows is what is ordered', async ({ openPhone, server }) => {
  const page = await openPhone({ as: me, address: badges })
  await take(page, '星座套装')
  const quantity = sheet(page).getByRole('textbox', { name: '数量' })
  await expect(quantity).toHaveValue('3')
  await confirm(page)
  await expect(sheet(page)).toContainText('亚克力展架')
  await expect(quantity).toBeDisabled()
  await confirm(page)
  await expect(page.locator('.cart-bar')).toContainText('¥105.00')
  expect(server.requests.of('shoppingCart/add')).toHaveLength(1)

  // The last tap on the stepper and the way to the till within half a second.
  await page.locator('.cart-bar .tool', { hasText: '已选' }).click()
  const chosen = page.locator('.chosen-goods', { hasText: '星座套装' }).last()
  await chosen.getByRole('button', { name: '增加' }).click()
  await page.keyboard.press('Escape')
  await page.goBack()
  await button(page, '提交购买').click()
  await expect(page).toHaveURL(/OrderSettlement/)
  await expect(page.locator('.order-card')).toContainText('¥140.00')
  await expect(page.locator('.order-card')).toContainText('赠品')
})

test('a goods lowered to nothing is gone, and one whose stock has dropped goes no higher', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: me, address: badges })
  await take(page, '挂件')
  await sheet(page).getByRole('button', { name: '增加' }).click()
  await confirm(page)
  await says(page, '加购成功')
  server.db(groupGoods).filter(({ name, shopId }) => name === '挂件' && shopId === 1)[0]!.residue = 1
  await page.reload()
  await page.locator('.cart-bar .tool', { hasText: '已选' }).click()
  const quantity = page.locator('.chosen-goods').last().getByRole('textbox')
  await expect(quantity).toHaveValue('2')
  await page.locator('.chosen-goods').last().getByRole('button', { name: '减少' }).dblclick()
  await expect(page.getByText('还没有选择商品')).toBeVisible()
  expect(server.db(cartLines).filter(({ userId, shopId }) => userId === 1 && shopId === 1)).toEqual([])
})

test('what has to come along is offered, and closing the sheet buys nothing', async ({ openPhone, server }) => {
  const { id } = groupBuyNamed(server.db, '整箱贴纸分装，按张算')
  const page = await openPhone({ as: me, address: `/pages/GroupOrderdetails/index?groupId=${id}` })
  await take(page, '贴纸')
  for (let count = 1; count < 3; count++) await sheet(page).getByRole('button', { name: '增加' }).click()
  // The second half of a double tap must not confirm what nobody has seen.
  await sheet(page).getByRole('button', { name: '加购' }).dblclick()
  await expect(sheet(page)).toContainText('分装袋')
  await expect(sheet(page)).toContainText('必选商品')
  await page.goBack()
  expect(server.requests.of('shoppingCart/add')).toHaveLength(0)

  await take(page, '贴纸')
  for (let count = 1; count < 3; count++) await sheet(page).getByRole('button', { name: '增加' }).click()
  await confirm(page)
  await expect(sheet(page)).toContainText('分装袋')
  // Whatever was refused, the sheet begins again with the goods that was tapped, as it was chosen.
  server.faults.add({ path: 'shoppingCart/add', message: '请稍后再试' })
  await confirm(page)
  await expect(sheet(page)).not.toContainText('分装袋')
  await expect(sheet(page).getByRole('textbox', { name: '数量' })).toHaveValue('3')
  // What came along may be what was refused, and is chosen anew.
  await confirm(page)
  await expect(sheet(page)).toContainText('分装袋')
  await confirm(page)
  await button(page, '提交购买').click()
  const card = page.locator('.order-card')
  await expect(card).toContainText('¥30.47')
  await card.getByRole('button', { name: /需付/ }).click()
  await expect(card).toContainText('当前节点')
  await expect(card).toContainText('¥9.14')
  await expect(card).toContainText('¥21.33')
  await expect(card).not.toContainText('优惠')
})

test('two ways to pay at one till, with a coupon on the one that takes it', async ({ openPhone, server }) => {
  const page = await openPhone({ as: me, address: badges })
  await take(page, '流星徽章')
  await confirm(page)
  await says(page, '加购成功')
  await page.goto(`/#/pages/GroupOrderdetails/index?groupId=${groupBuyNamed(server.db, '夏日祭浴衣立牌').id}`)
  await expect(page.getByRole('heading', { name: /夏日祭浴衣立牌/ })).toBeVisible()
  await goodsIn(page, '浴衣立牌').last().getByRole('button', { name: '加购' }).click()
  await sheet(page).last().getByRole('button', { name: '加购' }).click()
  await says(page, '加购成功')

  await page.goto('/#/pages/ShoppingCart/index')
  const closed = page.locator('.cart-group-card', { hasText: '已截团' })
  await expect(closed).toBeVisible()
  await closed.getByRole('button', { name: '清除失效商品' }).click()
  await button(page, '确定').click()
  await expect(closed).toHaveCount(0)
  await page.getByRole('checkbox', { name: '全选', exact: true }).click()
  await button(page, '结算').click()
  await expect(page).toHaveURL(/OrderSettlement/)
  const footer = page.locator('.page-footer').last()
  await expect(footer).toContainText('¥45.10')
  const online = page.locator('.order-card', { hasText: '星海第三弹' })
  await online.getByRole('button', { name: /需付/ }).click()
  await online.getByRole('button', { name: /优惠/ }).click()
  await page.getByRole('radio', { name: /^¥20/ }).click()
  await topButton(page, '确定').click()
  // A coupon worth more than the order gives nothing back.
  await expect(footer).toContainText('¥45.00')

  await button(page, '确认购买').click()
  // What its leader collects says nothing about the other's payment.
  await says(page, '支付成功')
  await expect(page).toHaveURL(/GroupAllOrders/)
  expect(
    myOrders(server)
      .map(({ status }) => status)
      .sort(),
  ).toEqual([0, 1])
  expect(server.db(coupons).all()[0]!.orderId).toBeDefined()
})

test('a coupon that was put on two orders stays on the one that was chosen last', async ({ openPhone, server }) => {
  const before = server.db(cartLines).all()
  await call(server, 'shoppingCart/add/3/0', [{ goodsId: 30, quantity: 1 }], 1)
  await call(server, 'shoppingCart/add/6/0', [{ goodsId: 39, quantity: 1 }], 1)
  const ids = server.db(cartLines).filter((line) => !before.includes(line)).map(({ id }) => id) // prettier-ignore
  const { data } = await call(server, 'grouponOrder/confirm', { originType: 0, ids }, 1)
  // The line is down for a moment: nobody may be told that they have none.
  server.faults.add({ path: 'discountCoupon/select', message: '请稍后再试' })
  const page = await openPhone({
    as: me,
    address: `/pages/OrderSettlement/index?data=${encodeURIComponent(JSON.stringify(data))}`,
  })
  const due = page.locator('.page-footer').last()
  const cards = page.locator('.order-card')
  const choose = (card: number) => cards.nth(card).getByRole('button', { name: /优惠/ }).click()
  for (const card of [0, 1]) {
    await cards.nth(card).getByRole('button', { name: /需付/ }).click()
    await choose(card)
    await page.getByRole('radio', { name: /^¥20/ }).last().click()
    await topButton(page, '确定').click()
  }
  await expect(due).toContainText('¥61.00')
  await button(page, '确认购买').click()
  await says(page, '一张优惠券只能使用一次')
  await expect(due).toContainText('¥81.00')
  await choose(0)
  await expect(page.getByRole('radio', { name: /^¥20/ }).last()).not.toBeChecked()
  await page.goBack()

  await choose(1)
  await expect(page.getByRole('radio', { name: /^¥20/ }).last()).toBeChecked()
})

test('an answer that never came makes no second piece and no second order', async ({ openPhone, server }) => {
  const page = await openPhone({ as: me, address: badges })
  await take(page, '流星徽章')
  server.faults.add({ path: 'shoppingCart/add', drop: 'answer' })
  await confirm(page)
  await expect(sheet(page)).toBeHidden()
  await expect(page.locator('.cart-bar')).toContainText('已选1个')
  await button(page, '提交购买').click()
  await expect(page).toHaveURL(/OrderSettlement/)
  server.db(groupGoods).filter(({ name }) => name === '流星徽章')[0]!.residue = 0
  await button(page, '确认购买').click()
  await expect(button(page, '库存不足')).toBeVisible()
  await page.goBack()

  server.db(groupGoods).filter(({ name }) => name === '流星徽章')[0]!.residue = 9
  await button(page, '提交购买').click()
  await expect(page).toHaveURL(/OrderSettlement/)
  server.faults.add({ path: 'grouponOrder/create', unheard: true })
  await button(page, '确认购买').click()
  await payWith(page, '支付成功')
  await expect(page).toHaveURL(/GroupAllOrders/)
  expect(myOrders(server)).toHaveLength(1)
})

test('whoever goes back while an order is being made hears of it, and has bought once', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: me, address: badges })
  await take(page, '流星徽章')
  await confirm(page)
  await button(page, '提交购买').click()
  await expect(page).toHaveURL(/OrderSettlement/)
  server.faults.add({ path: 'grouponOrder/create', delay: 1500 })
  await button(page, '确认购买').click()
  await page.goBack()
  await expect(page.locator('.cart-bar')).toContainText('已选1个')
  await says(page, '订单已提交，请到全部订单查看')
  await expect(page.locator('.cart-bar')).toContainText('已选0个')
  expect(myOrders(server)).toHaveLength(1)
})

test('a shop that has closed stops nobody from buying the rest', async ({ openPhone, server }) => {
  const { id: goodsId } = server.db(groupGoods).filter(({ name }) => name === '流星徽章')[0]!
  await call(server, 'shoppingCart/add/1/0', [{ goodsId, quantity: 1 }], 1)
  const page = await openPhone({ as: me, address: '/pages/ShoppingCart/index' })
  await page.getByRole('checkbox', { name: '全选', exact: true }).click()
  await button(page, '结算').click()
  await says(page, '「星海第二弹（已截团）」已截团，不能下单')
  await expect(page.locator('.page-footer')).toContainText('¥0.10')
  await button(page, '结算').click()
  await expect(page).toHaveURL(/OrderSettlement/)
})

test('goods that are sold out are marked, named at once, and stop nobody from buying the rest', async ({
  openPhone,
  server,
}) => {
  const names = ['流星徽章', '月相徽章', '银河徽章']
  const goods = names.map((wanted) => server.db(groupGoods).filter(({ name }) => name === wanted)[0]!)
  for (const { id: goodsId } of goods) await call(server, 'shoppingCart/add/1/0', [{ goodsId, quantity: 1 }], 1)
  for (const gone of goods.slice(1)) gone.residue = 0
  const page = await openPhone({ as: me, address: '/pages/ShoppingCart/index' })
  await expect(page.locator('.cart-product-item', { hasText: '已售罄' })).toHaveCount(2)
  await page.getByRole('checkbox', { name: /^全选星海第三弹/ }).click()
  await button(page, '结算').click()
  await says(page, '「月相徽章」已售罄，「银河徽章」已售罄')
  await expect(page.locator('.page-footer')).toContainText('¥0.10')
  await button(page, '结算').click()
  await expect(page).toHaveURL(/OrderSettlement/)
})

test('another specification takes the place of the first in every list of the cart', async ({ openPhone, server }) => {
  const page = await openPhone({ as: me, address: badges })
  await take(page, '盲盒徽章')
  await confirm(page)
  await says(page, '加购成功')
  await page.goto('/#/pages/ShoppingCart/index')
  const line = page.locator('.panel:not([inert]) .panel:not([inert]) .cart-product-item', { hasText: '盲盒徽章' })
  await expect(line).toBeVisible()
  await line.getByRole('button', { name: '红' }).click()
  await page.getByRole('radio', { name: '金' }).click()
  await topButton(page, '确定').click()
  await says(page, '库存不足')
  await page.getByRole('radio', { name: '蓝' }).click()
  await topButton(page, '确定').click()
  await says(page, '切换规格成功')
  await expect(line).toContainText('蓝')
  await expect(line).toContainText('¥18.00')
  await expect(page.locator('.app-popup-mask:visible')).toHaveCount(0)
  await line.getByRole('button', { name: '增加' }).click()
  // What is chosen there already takes the pieces in.
  await line.getByRole('button', { name: '规格' }).click()
  await topButton(page, '加购').click()
  await says(page, '加购成功')
  await page.reload()
  await line.filter({ hasText: '红' }).getByRole('button', { name: '红' }).click()
  await page.getByRole('radio', { name: '蓝' }).click()
  await topButton(page, '确定').click()
  await expect(line).toHaveCount(1)
  await expect(line.getByRole('textbox')).toHaveValue('3')
  await expect(page.locator('.app-popup-mask:visible')).toHaveCount(0)
  await line.getByRole('button', { name: '减少' }).click()
  await page.getByRole('tab', { name: '即将拼成' }).click()
  await expect(line.getByRole('textbox')).toHaveValue('2')
  const mine = () => server.db(cartLines).filter(({ userId, shopId }) => userId === 1 && shopId === 1)
  await expect.poll(() => mine().map(({ quantity }) => quantity)).toEqual([2])
})

test('one more of a specification that lies in the cart counts at once, there and at the till', async ({
  openPhone,
  server,
}) => {
  const [red] = server.db(groupSpecifications).filter(({ name }) => name === '红')
  await call(server, 'shoppingCart/add/1/0', [{ goodsId: red!.goodsId, specId: red!.id, quantity: 1 }], 1)
  const page = await openPhone({ as: me, address: '/pages/ShoppingCart/index' })
  await page.getByRole('checkbox', { name: '选择盲盒徽章' }).click()
  const line = page.locator('.cart-product-item', { hasText: '盲盒徽章' })
  await line.getByRole('button', { name: '规格' }).click()
  await topButton(page, '加购').click()
  await expect(line.getByRole('textbox')).toHaveValue('2')
  await expect(page.locator('.page-footer')).toContainText('¥30.00')
  await button(page, '结算').click()
  await expect(page.locator('.order-card')).toContainText('¥30.00')
})

test('whoever comes through a friend’s card orders for that friend', async ({ openPhone, server }) => {
  const { id } = groupBuyNamed(server.db, '双人立牌，找另一半')
  const page = await openPhone({ as: me, address: `/pages/GroupOrderdetails/AssistanceList?groupId=${id}&type=1` })
  await connected(server, 1)
  await expect(page.getByText('未上榜')).toBeVisible()
  await button(page, '分享').click()
  await button(page, '青柠汽水').click()
  await says(page, '已发送助力消息')

  const friend = await openPhone({ as: '13800138001', address: '/pages/message/chat?userID=1' })
  await friend.getByText('您收到了一条拼团助力').last().click()
  await expect(friend).toHaveURL(/shareId=/)
  await take(friend, '左边的她')
  await confirm(friend)
  await says(friend, '加购成功')
  await button(friend, '提交购买').click()
  await button(friend, '确认购买').click()
  await payWith(friend, '支付成功')
  await expect(friend).toHaveURL(/GroupAllOrders/)

  await page.reload()
  await expect(page.getByText('No.1', { exact: true })).toBeVisible()
  await expect(page.getByText('已获 1 张位次卡')).toBeVisible()
})

test('a guest looks around undisturbed and is asked to sign in at the first goods', async ({
  openPhone,
  server,
  expectedErrors,
}) => {
  expectedErrors.push(/401/)
  const page = await openPhone({ address: badges })
  await take(page, '挂件')
  await expect(sheet(page)).toContainText('挂件')
  expect(server.requests.of('shoppingCart/select')).toHaveLength(0)
  await confirm(page)
  await expect(page.getByText('您还未登录，请先进行登录')).toBeVisible()
  await button(page, '确定').click()
  await expect(page).toHaveURL(/login.*GroupOrderdetails/)
})

test('the bar is there whenever no popup is, on whichever page of a group-buy', async ({ openPhone }) => {
  const page = await openPhone({ as: me, address: badges })
  const submit = () => page.getByRole('button', { name: '提交购买' })
  await page.locator('.cart-bar .tool', { hasText: '已选' }).click()
  await expect(submit()).toHaveCount(0)
  await button(page, '去购物车').click()
  await page.getByText('星海第二弹（已截团）').click()
  await expect(submit()).toBeVisible()
  await page.goBack()
  await expect(page.locator('.shop-front')).toHaveCount(1)
  await page.goBack()
  await expect(button(page, '去购物车')).toBeVisible()
  await expect(submit()).toHaveCount(0)
  await page.mouse.click(100, 100)
  await expect(submit()).toBeVisible()
})

test('what has left the shelf meanwhile has to come along no more', async ({ openPhone, server }) => {
  const { id } = groupBuyNamed(server.db, '整箱贴纸分装，按张算')
  const page = await openPhone({ as: me, address: `/pages/GroupOrderdetails/index?groupId=${id}` })
  await take(page, '贴纸')
  await confirm(page)
  await expect(sheet(page)).toContainText('分装袋')
  server.db(groupGoods).filter(({ name }) => name === '分装袋')[0]!.status = shelf.waiting
  await confirm(page)
  await says(page, '商品已下架')
  await expect(sheet(page)).not.toContainText('分装袋')
  await confirm(page)
  await says(page, '加购成功')
})

test('a double tap counts once, and the group chat is the group’s, not that of a friend with its number', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: me, address: badges })
  await page.locator('.picture-swiper').dblclick()
  const pictures = page.getByRole('dialog', { name: '图片预览' })
  await expect(pictures).toBeVisible()
  // Longer than the pictures wait for a second tap.
  await page.waitForTimeout(400)
  await page.goBack()
  await expect(pictures).toHaveCount(0)
  await button(page, '收藏').dblclick()
  await says(page, '收藏成功')
  await button(page, '已关注').dblclick()
  await expect(button(page, '关注')).toBeVisible()
  // What is done on the leader's own page shows here, too.
  await page.locator('.author').click()
  await topButton(page, '关注').click()
  await expect(topButton(page, '已关注')).toBeVisible()
  await page.goBack()
  await expect(topButton(page, '已关注')).toBeVisible()
  await button(page, '分享').dblclick()
  await expect(page.locator('.poster')).toBeVisible()
  await page.goBack()
  await button(page, '拼团群').dblclick()
  await expect(page.locator('.chat-topbar')).toContainText('星海三弹拼团群')
  expect(server.requests.of('grouponCollect/delete')).toHaveLength(0)
  expect(server.requests.of('userOperate/attention')).toHaveLength(1)
})

test('a poster is drawn, saved and read by the app’s own scanner', async ({ openPhone, server }) => {
  const page = await openPhone({ as: me, address: badges })
  const fetched: string[] = []
  page.on('request', (request) => request.resourceType() === 'fetch' && fetched.push(request.url()))
  await button(page, '分享').click()
  await expect(page.locator('.poster')).toContainText('94.00%')
  await button(page, '下载图片').click()
  await says(page, '保存成功')
  await button(page, '下载图片').click()
  await says(page, '保存成功')
  expect(fetched.filter((url) => url.includes('/pictures/'))).toHaveLength(2)
  expect(server.requests.of('wxMiniProgram/generateUrlLink')).toHaveLength(1)
})
