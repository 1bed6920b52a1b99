import { groupGoods } from '../server/groupBuy/goods'
import { goodsCards, says } from './support/steps'
import { expect, test } from './support/test'

test('a leader downloads the template, and sends it back as goods', async ({ openPhone, server, expectedErrors }) => {
  expectedErrors.push(/ERR_EMPTY_RESPONSE/)
  const page = await openPhone({ as: '13800138000', address: '/pages/GroupCommodity/index?groupId=12' })
  await page.getByRole('button', { name: '导入' }).click()
  const template = page.getByRole('button', { name: '点击此处下载模板链接' })

  // The backend refuses with status 200 too.
  server.faults.add({ path: 'grouponGoodsMaster/downloadTemplate', success: false, message: '模板正在更新' })
  await template.click()
  await expect(page.getByText('模板正在更新')).toBeVisible()

  const download = page.waitForEvent('download')
  await template.click()
  const name = (await download).suggestedFilename()
  const path = test.info().outputPath(name)
  await (await download).saveAs(path)
  async function send() {
    const chooser = page.waitForEvent('filechooser')
    await page.getByRole('button', { name: '开始上传文件' }).click()
    await (await chooser).setFiles(path)
  }
  const sent = page.getByText('已上传：商品模板.xlsx')
  server.faults.add({ path: 'grouponGoodsMaster/importData', code: 400, message: '表格的列与模板不一致' })
  await send()
  await says(page, '表格的列与模板不一致')
  await expect(sent).toBeHidden()
  await send()
  await says(page, '导入成功')
  await expect(sent).toBeVisible()
  const imported = () => server.db(groupGoods).filter((row) => row.shopId === 12 && row.name === '星空徽章')
  expect(imported()).toMatchObject([{ price: 1800, residue: 100 }])

  server.faults.add({ path: 'grouponGoodsMaster/importData', drop: 'answer' })
  await send()
  await says(page, '网络异常，请先确认是否已导入')
  await expect(sent).toBeHidden()
  expect(imported()).toHaveLength(2)
  await expect(goodsCards(page)).toHaveCount(imported().length)
})
