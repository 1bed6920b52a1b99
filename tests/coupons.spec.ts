import { coupons } from '../server/commerce/coupons'
import { articles } from '../server/posts/articles'
import { button, says } from './support/steps'
import { expect, test } from './support/test'

const newcomer = { as: '13800138014', id: 15 }

test('a newcomer’s coupon is claimed by one request, also when its answer gets lost', async ({
  openPhone,
  server,
  expectedErrors,
}) => {
  expectedErrors.push(/ERR_EMPTY_RESPONSE|500/)
  for (const post of server.db(articles).filter(({ userId }) => userId === newcomer.id)) {
    server.db(articles).remove(post.id)
  }
  server.faults.add({ path: 'systemDiscountCoupon/getInviteNumber', status: 500 })
  const page = await openPhone({ as: newcomer.as, address: '/pages/Coupon/Newcomer' })
  const task = (name: string) => page.locator('.coupon-task', { hasText: name })
  await expect(task('发布动态')).toContainText('0/100')
  await expect(task('发布动态').getByRole('button', { name: '未满足' })).toBeDisabled()
  await task('邀请新用户').getByRole('button', { name: '重新加载' }).click()
  await expect(task('邀请新用户')).toContainText('0/3')

  await button(page, '生成').dblclick()
  await says(page, '生成成功')
  await expect(button(page, '复制')).toBeVisible()
  expect(server.requests.of('user/generateInviteCode')).toHaveLength(1)

  const free = task('进入活动页即可直接领取')
  await expect(free).not.toContainText('/')
  server.faults.add({ path: 'systemDiscountCoupon/getDiscountCoupon', delay: 300, drop: 'answer', times: Infinity })
  await free.getByRole('button').dblclick()
  await expect(free.getByRole('button')).toHaveText('已领取')
  expect(server.db(coupons).filter(({ userId }) => userId === newcomer.id)).toHaveLength(1)
})

test('coupons that did not come are not gone, and past ones say why', async ({ openPhone, server, expectedErrors }) => {
  expectedErrors.push(/500/)
  server.faults.add({ path: 'discountCoupon/select', status: 500 })
  const page = await openPhone({ as: '13800138000', address: '/pages/Coupon/index' })
  await button(page, '重新加载').click()
  await expect(page.locator('.coupon-list-item')).toHaveCount(11)
  await page.getByRole('tab', { name: '即将失效' }).click()
  await expect(page.locator('.coupon-list-item')).toHaveText([/5普通代金券/])
  await button(page, '历史').click()
  await expect(page.locator('.history.coupon-list-item')).toContainText(['已过期', '已使用'])
})
