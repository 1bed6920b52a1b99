import { addresses } from '../server/account/addresses'
import { button, compose, says, topButton } from './support/steps'
import { expect, test } from './support/test'

const newcomer = { as: '13800138014', id: 15 }

test('whoever lives in a city without districts saves a first address, once', async ({
  openPhone,
  server,
  expectedErrors,
}) => {
  expectedErrors.push(/ERR_EMPTY_RESPONSE/)
  const page = await openPhone({ as: newcomer.as, address: '/pages/ShippingAddress/index' })
  await button(page, '+新增地址').click()
  const save = button(page, '保存地址')
  await page.getByPlaceholder('收件人姓名').fill('  ')
  await save.click()
  await says(page, '请输入收件人姓名')
  await page.getByPlaceholder('收件人姓名').fill('柠檬')
  await page.getByPlaceholder('手机号码').fill('12800138000')
  await save.click()
  await says(page, '请输入正确的手机号码')
  await page.getByPlaceholder('手机号码').fill('+86 138 0013 8014')
  await save.click()
  await says(page, '请选择所在地区')
  // One too many, and still underlined as the field is left.
  await page.getByPlaceholder('手机号码').press('ArrowLeft')
  await compose(page, '9')
  await page.getByRole('button', { name: /^所在地区/ }).click()
  await button(page, '广东省').click()
  await button(page, '东莞市').click()
  await page.getByPlaceholder('请填写详情地址与门牌号').fill('莞太路 1 号')
  // The answer comes late, and then not at all.
  server.faults.add({ path: 'receiveAddress/add', delay: 300, unheard: true })
  await save.dblclick()
  await expect(page.locator('.address-card')).toContainText('广东省-东莞市 莞太路 1 号')
  const mine = server.db(addresses).filter(({ userId }) => userId === newcomer.id)
  expect(mine).toMatchObject([{ phone: '13800138014', cityCode: '441900', districtCode: '441900' }])
})

test('what is typed survives a region tree that comes late, and the same address is changed', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: '13800138000', address: '/pages/ShippingAddress/index' })
  server.faults.add({ path: 'region/list', delay: 1500 })
  await button(page, '编辑').nth(1).click()
  const detail = page.getByPlaceholder('请填写详情地址与门牌号')
  await detail.fill('3 号楼')
  await page.getByRole('button', { name: /^所在地区/ }).click()
  await expect(page.getByRole('tab', { selected: true })).toHaveText('天河区')
  await page.goBack()
  await expect(detail).toHaveValue('3 号楼')
  await topButton(page, '保存地址').click()
  await says(page, '更新成功')
  expect(server.db(addresses).find(2)).toMatchObject({ addressDetail: '3 号楼', districtCode: '440106' })
  await expect(page.locator('.address-card')).toHaveCount(3)
})
