import { groupGoods } from '../server/groupBuy/catalogue'
import { says } from './support/steps'
import { expect, test } from './support/test'

test('a leader downloads the template, and sends it back as goods', async ({ openPhone, server }) => {
  const page = await openPhone({ as: '13800138000', address: '/pages/GroupCommodity/ImportGroupData?grouponId=12' })
  const template = page.getByRole('button', { name: '点击此处下载模板链接' })

  // The backend refuses with status 200 too.
  server.faults.add({ path: 'grouponGoodsMaster/downloadTemplate', success: false, message: '模板正在更新' })
  await template.click()
  await expect(page.getByText('模板正在更新')).toBeVisible()

  const download = page.waitForEvent('download')
  await template.click()
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: '开始上传文件' }).click()
  const name = (await download).suggestedFilename()
  const path = test.info().outputPath(name)
  await (await download).saveAs(path)
  await (await chooser).setFiles(path)
  await says(page, '导入成功')
  await expect(page.getByText('已上传：商品模板.xlsx')).toBeVisible()
  expect(server.db(groupGoods).all().at(-1)).toMatchObject({ name: '星空徽章', price: 1800, residue: 100, shopId: 12 })
})
