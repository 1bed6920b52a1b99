import { afterAll, beforeAll, expect, test } from 'vitest'
import type { GrouponGoods } from '../../src/api/grouponGoodsMaster'
import { goodsColumns } from '../commerce/goodsSheet'
import { takeStock } from '../commerce/stock'
import { workbook } from '../core/workbook'
import { zip } from '../core/zip'
import { groupCatalogue } from '../groupBuy/catalogue'
import { groupGoods } from '../groupBuy/goods'
import { groupBuyNamed } from '../groupBuy/groupBuys'
import { startServer, type RunningServer } from '../index'
import { call } from '../testing'
import { personNamed } from '../world/people'

let server: RunningServer
beforeAll(async () => {
  server = await startServer({ quiet: true })
})
afterAll(() => server.close())

const idOf = (name: string) => personNamed(server.db, name).id
const starSea = () => groupBuyNamed(server.db, '星海第三弹徽章拼团').id
const rowNamed = (name: string) => server.db(groupGoods).filter((row) => row.name === name)[0]!
const goods = <Data = GrouponGoods>(action: string, body?: unknown, as = '团长阿柚') =>
  call<Data>(server, `grouponGoodsMaster/${action}`, body, idOf(as))
const read = async (name: string) => (await goods(`getOne/${rowNamed(name).id}`)).data

test('a saved record neither undoes a sale nor takes over what its editor may not change', async () => {
  const record = await read('徽章')
  takeStock(rowNamed('徽章'), 30)
  await goods('update', { ...record, name: '徽章（珠光）', status: 2, total: 999, systemDisable: 1, price: '12.30' })
  expect(rowNamed('徽章（珠光）')).toMatchObject({ residue: 70, sold: 30, status: 1, systemDisable: 0, price: 1230 })

  await goods('update', { ...(await read('徽章（珠光）')), name: '徽章', price: 12, residue: 50 })
  expect(await read('徽章')).toMatchObject({ residue: 50, total: 80, price: 12 })
})

test('a batch changes all goods or names the one that it cannot change', async () => {
  const ids = ['银河立牌', '流星立牌', '月相立牌'].map((name) => rowNamed(name).id)
  const batch = (change: object, names = ids) => goods('batchUpdate', { grouponId: starSea(), ids: names, ...change })
  const prices = () => ids.map((id) => server.db(groupGoods).find(id)!.price)

  expect((await batch({ priceOperator: 1, price: '20' })).message).toBe('「银河立牌」的价格不能低于0')
  expect((await batch({ name: '一二三四五六七八九十一二三四五六七八九十一二' })).message).toMatch('名称不能超过25个字')
  expect((await batch({ initialQuantity: 10, limitQuantity: 3 })).message).toBe('起购数量不能大于限购数量')
  expect(prices()).toEqual([1810, 2500, 3900])
  await batch({ priceOperator: 0, price: '0.20' })
  expect(prices()).toEqual([1830, 2520, 3920])

  const bundle = [rowNamed('星座套装').id, rowNamed('亚克力展架').id, rowNamed('盲盒徽章').id]
  expect((await batch({ freeze: 1 }, bundle)).message).toBe('多规格、捆物等不支持批量设置')

  // A whole set out of a box is as heavy as its editor lets it be.
  const heavy = { weightOperator: 2, weight: 1200 }
  expect((await batch(heavy)).message).toBe('克重不能超过999.9')
  const set = rowNamed('主唱立牌')
  const box = { grouponId: set.shopId, ids: [set.id], ...heavy }
  expect((await goods('batchUpdate', box, '七七同学')).message).toBe('修改成功')
  expect(set.weight).toBe(12000)
})

test('a bundle goes on and off sale as one, and comes apart in order', async () => {
  const [main, bound] = [rowNamed('星座套装'), rowNamed('亚克力展架')]
  expect((await goods<boolean>(`canAddDown/${bound.id}`)).data).toBe(false)
  await goods(`addDown/${bound.id}`)
  expect([main.status, bound.status]).toEqual([2, 2])
  await goods(`addUp/${main.id}`)
  expect([main.status, bound.status]).toEqual([1, 1])

  const list = async () => {
    const query = { grouponId: starSea(), typeId: main.categoryId, status: 1, page: 1, size: 100 }
    return (await goods<GrouponGoods[]>('select', query)).data
  }
  expect((await list()).at(-1)).toMatchObject({ name: '星座套装', bundlingGoods: [{ name: '亚克力展架' }] })
  await call(server, `grouponGoodsBundling/oneKeyDeleteBundling/${main.id}`, undefined, idOf('团长阿柚'))
  expect((await list()).slice(-2).map(({ name }) => name)).toEqual(['星座套装', '亚克力展架'])
})

test('only who may edit goods sees and changes more than buyers do', async () => {
  const query = { grouponId: starSea(), page: 1, size: 100 }
  const names = async (as: string) => (await goods<GrouponGoods[]>('select', query, as)).data.map(({ name }) => name)
  expect(await names('小明明')).toContain('天琴立牌')
  for (const other of ['林小满', '阿圆']) {
    expect(await names(other)).not.toContain('天琴立牌')
    expect(await goods(`delete/${rowNamed('天琴立牌').id}`, undefined, other)).toMatchObject({ message: '无操作权限' })
  }
  expect((await goods(`addUp/${rowNamed('星图立牌').id}`)).message).toBe('违规商品不能上架')
  expect((await goods(`delete/${rowNamed('银河徽章').id}`)).message).toBe('需要下架商品后才可以进行操作')
})

async function importSheet(content: BlobPart, as = '团长阿柚') {
  const form = new FormData()
  form.append('file', new File([content], '商品.xlsx'))
  const { accessToken } = server.sessions.signIn(idOf(as))
  const response = await fetch(`${server.url}/app/v1/system/grouponGoodsMaster/importData/${starSea()}`, {
    method: 'POST',
    headers: { Authorization: `Bearer ${accessToken}` },
    body: form,
  })
  return ((await response.json()) as { message: string }).message
}

test('a filled-in template becomes goods of the default category, all of them or none', async () => {
  const columns = goodsColumns(groupCatalogue)
  const count = server.db(groupGoods).all().length
  const good = ['徽章 <A&B>', 18.5, 100, 20, 1, 5]
  expect(await importSheet(await workbook('商品', [columns, good, ['立牌', -1, 3]]))).toBe('第3行的“价格”填写有误')
  const startAlone = ['立牌', 39, 3, '', 5]
  expect(await importSheet(await workbook('商品', [columns, good, startAlone]))).toBe('第3行的“限购数量”填写有误')
  expect(await importSheet('not a spreadsheet')).toMatch('表格无法读取')
  expect(await importSheet(await workbook('商品', [columns, good]), '林小满')).toBe('无操作权限')
  expect(server.db(groupGoods).all()).toHaveLength(count)

  expect(await importSheet(await workbook('商品', [columns, good, ['立牌', 39, 3]]))).toBe('已导入2个商品')
  expect(await read('徽章 <A&B>')).toMatchObject({
    price: 18.5,
    residue: 100,
    weight: 20,
    limitQuantity: 5,
    status: 2,
    typeId: rowNamed('银河徽章').categoryId,
  })
})

/** Small, but with a row for each line between its two cells. */
function hugeSheet() {
  const worksheet = 'http://schemas.openxmlformats.org/officeDocument/2006/relationships/worksheet'
  return zip({
    'xl/workbook.xml': '<workbook><sheets><sheet name="商品" sheetId="1" r:id="rId1"/></sheets></workbook>',
    'xl/_rels/workbook.xml.rels': `<Relationships><Relationship Id="rId1" Type="${worksheet}" Target="worksheets/sheet1.xml"/></Relationships>`,
    'xl/worksheets/sheet1.xml': `<worksheet><sheetData>
      <row r="1"><c r="A1"><v>1</v></c></row>
      <row r="1048576"><c r="XFD1048576"><v>1</v></c></row>
    </sheetData></worksheet>`,
  })
}

test('a small sheet with two far corners is refused, and everybody else is answered meanwhile', async () => {
  let refusal = ''
  const importing = importSheet(hugeSheet()).then((message) => (refusal = message))
  const { accessToken } = server.sessions.signIn(1)
  let answered = 0
  for (; !refusal; answered++) await call(server, 'user/getUserInfo', {}, accessToken)
  expect(await importing).toMatch('表格无法读取')
  expect(answered).toBeGreaterThan(20)
})

test('the bad sheets of one seller hold up nobody else', async () => {
  let refused = 0
  const bad = Array.from({ length: 2 }, () => importSheet(hugeSheet()).then(() => refused++))
  const good = await workbook('商品', [goodsColumns(groupCatalogue), ['立牌', 39, 3]])
  expect(await importSheet(good, '小明明')).toBe('已导入1个商品')
  expect(refused).toBeLessThan(2)
  await Promise.all(bad)
})
