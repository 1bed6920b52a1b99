import { payments } from '../server/commerce/payments'
import { call } from '../server/testing'
import { toFen } from '../src/utils/money'
import { button, me, says, topButton } from './support/steps'
import { expect, test } from './support/test'

/** Not all places show the zeros at the end. */
const shops = [
  { cart: '6/0', goodsId: 39, front: 'GroupOrderdetails/index?groupId=6', coupon: /^¥20/, due: 59 },
  { cart: '13/1', goodsId: 74, front: 'StallOrderdetails/index?stallId=13', coupon: /^¥6/, due: 29 },
  { cart: '6/4', goodsId: 63, front: 'StoreOrderdetails/index?shopId=6', coupon: /^¥10/, due: 66.1 },
]

test('with a coupon till, card, page and payment ask for the same, also after a payment was called off', async ({
  openPhone,
  server,
  expectedErrors,
}) => {
  expectedErrors.push(/requestPayment:fail cancel/)
  const page = await openPhone({ as: me, address: '/pages/home/index' })
  const footer = page.locator('.page-footer').last()
  for (const { cart, goodsId, front, coupon, due } of shops) {
    await call(server, `shoppingCart/add/${cart}`, [{ goodsId, quantity: 1 }], 1)
    await page.goto(`/#/pages/${front}`)
    await topButton(page, '提交购买').click()
    await page
      .getByRole('button', { name: /需付|优惠/ })
      .last()
      .click()
    if (cart.endsWith('/0')) await page.getByRole('button', { name: /优惠/ }).last().click()
    await page.getByRole('radio', { name: coupon }).last().click()
    await topButton(page, '确定').click()
    await expect(footer).toContainText(`¥${due}`)
    await button(page, '确认购买').click()
    await button(page, '取消支付').click()
    await says(page, '已取消支付')

    const card = page.locator('.page-host:not([inert]) .order-card').first()
    await expect(card).toContainText(`¥${due}`)
    await card.click()
    // Stalls name it among their goods, the others beside the buttons.
    const sum = page.locator('.order-bar p, .payment-rows').last()
    await expect(sum).toContainText(new RegExp(`需付:? *¥${due}`))
    await page
      .getByRole('button', { name: /^继续支付/ })
      .last()
      .click()
    await button(page, '支付成功').click()
    await says(page, '支付成功')
    const paid = server.db(payments).filter(({ userId, status }) => userId === 1 && status === 'paid')
    expect(paid[paid.length - 1]!.amount).toBe(toFen(due))
  }
})
