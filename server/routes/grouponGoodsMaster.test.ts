import { afterAll, beforeAll, expect, test } from 'vitest'
import { workbook } from '../core/workbook'
import { startServer, type RunningServer } from '../index'
import { groupBuys } from '../groupBuy/groupBuys'
import { groupGoods } from '../groupBuy/groupGoods'
import { goodsColumns } from '../commerce/goodsSheet'

let server: RunningServer
beforeAll(async () => {
  server = await startServer({ quiet: true })
})
afterAll(() => server.close())

async function send(content: BlobPart, as?: number) {
  const groupBuy = server.db(groupBuys).all()[0]!
  const form = new FormData()
  form.append('file', new File([content], '商品.xlsx'))
  const { accessToken } = server.sessions.signIn(as ?? groupBuy.ownerId)
  const response = await fetch(`${server.url}/app/v1/system/grouponGoodsMaster/importData/${groupBuy.id}`, {
    method: 'POST',
    headers: { Authorization: `Bearer ${accessToken}` },
    body: form,
  })
  return ((await response.json()) as { message: string }).message
}

test('a filled-in template becomes goods, all of them or none', async () => {
  const good = ['徽章 <A&B>', 18.5, 100, 20, 1, 5]
  expect(await send(await workbook('商品', [goodsColumns, good, ['立牌', -1, 3]]))).toBe('第3行的“价格”填写有误')
  expect(await send('not a spreadsheet')).toMatch('表格无法读取')
  expect(await send(await workbook('商品', [goodsColumns, good]), 3)).toBe('只有团长可以导入商品')
  expect(server.db(groupGoods).all()).toEqual([])

  expect(await send(await workbook('商品', [goodsColumns, good, ['立牌', 39, 3]]))).toBe('已导入2个商品')
  expect(server.db(groupGoods).all()).toMatchObject([
    { name: '徽章 <A&B>', price: 18.5, residue: 100, weight: 20, limitQuantity: 5, status: 2 },
    { name: '立牌', price: 39, residue: 3 },
  ])
})
