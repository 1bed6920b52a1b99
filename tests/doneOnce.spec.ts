import type { Page } from '@playwright/test'
import type { RunningServer } from '../server'
import { groupGoods, groupSpecifications } from '../server/groupBuy/goods'
import { groupBuys } from '../server/groupBuy/groupBuys'
import { stallGoods, stallSpecifications } from '../server/stall/goods'
import { stallNamed, stalls } from '../server/stall/stalls'
import { storeGoods, storeSpecifications } from '../server/store/goods'
import { storeNamed, stores } from '../server/store/stores'
import { call } from '../server/testing'
import { personNamed } from '../server/world/people'
import { goodsCards, me, pause, says, topButton } from './support/steps'
import { expect, test } from './support/test'

const leader = '13800138003'

/** The line breaks after the server has done it, and before anybody can look. */
const breakLine = (server: RunningServer, made: string, looked: string) => {
  server.faults.add({ path: made, drop: 'answer' })
  server.faults.add({ path: looked, drop: true })
}

const shops = [
  {
    as: leader,
    shelf: () => '/pages/GroupCommodity/index?groupId=1',
    family: 'grouponGoods',
    add: '添加商品',
    goods: groupGoods,
    specifications: groupSpecifications,
    page: 'GroupCommodity',
  },
  {
    as: me,
    shelf: ({ db }: RunningServer) => `/pages/Products/index?stallId=${stallNamed(db, '林小满的抽屉').id}`,
    family: 'boothGoods',
    add: '添加制品',
    goods: stallGoods,
    specifications: stallSpecifications,
    page: 'Products',
  },
  {
    as: me,
    shelf: ({ db }: RunningServer) => `/pages/StoreProducts/index?shopId=${storeNamed(db, '小满的谷子铺').id}`,
    family: 'personalStoreGoods',
    add: '添加商品',
    goods: storeGoods,
    specifications: storeSpecifications,
    page: 'StoreProducts',
  },
]

for (const { as, shelf, family, add, goods, specifications, page: folder } of shops) {
  test(`goods and specifications that were made without an answer stand there once: ${folder}`, async ({
    openPhone,
    server,
  }) => {
    const count = (table: typeof goods | typeof specifications) => server.db(table as typeof goods).all().length
    const page = await openPhone({ as, address: shelf(server) })
    await page.getByRole('tab', { name: '待上架' }).click()
    await expect(topButton(page, add)).toBeVisible()
    const before = count(goods)
    breakLine(server, `${family}Master/perAdd`, `${family}Master/select`)
    await topButton(page, add).click()
    await says(page, '网络中断')
    // The page looks again by itself. Whoever sees it there and taps once more wants another one.
    const newest = () => page.locator(`[data-goods="${server.db(goods).all().at(-1)!.id}"]`)
    await expect(newest()).toBeVisible()
    expect(count(goods)).toBe(before + 1)
    await pause(page)
    await topButton(page, add).click()
    await expect.poll(() => count(goods)).toBe(before + 2)
    await expect(newest()).toBeVisible()
    await pause(page)

    server.faults.add({ path: `${family}Master/copy`, drop: 'answer' })
    await goodsCards(page).last().getByRole('button', { name: '复制' }).click()
    await expect.poll(() => count(goods)).toBe(before + 3)

    const masterId = server.db(specifications).all()[0]!.goodsId
    await page.goto(`/#/pages/${folder}/Specification?masterId=${masterId}&grouponId=1`)
    const rows = page.locator('.specification-item')
    await expect(rows.first()).toBeVisible()
    const had = count(specifications)
    breakLine(server, `${family}Spec/preAdd`, `${family}Spec/select`)
    await topButton(page, '+添加规格').click()
    await says(page, '网络中断')
    await pause(page)
    await topButton(page, '+添加规格').click()
    await says(page, '添加成功')
    await expect(rows.last().getByLabel('名称')).toBeFocused()
    expect(count(specifications)).toBe(had + 1)
  })
}

test('a shop that was copied without an answer lies among the drafts, and they open', async ({ openPhone, server }) => {
  const store = storeNamed(server.db, '云朵杂货铺')
  const confirmed = (name: string) => async (page: Page) => {
    await topButton(page, name).click()
    await topButton(page, '确定').click()
  }
  const ways = [
    { as: leader, address: '/pages/group/CopyGroup', copy: 'groupon/copy', tap: (page: Page) => topButton(page, '复制开团').click(), table: groupBuys, box: /group\/draftbox/ }, // prettier-ignore
    { as: me, address: '/pages/CreateStall/CopyStall', copy: 'booth/copy', tap: (page: Page) => topButton(page, '复制摆摊').click(), table: stalls, box: /CreateStall\/draftbox/ }, // prettier-ignore
    { as: '13800138012', address: `/pages/StoreManagement/index?id=${store.id}`, copy: 'personalStore/copy', tap: confirmed('复制开店'), table: stores, box: /CreateStore\/draftbox/ }, // prettier-ignore
  ]
  for (const { as, address, copy, tap, table, box } of ways) {
    const count = () => server.db(table as typeof stores).all().length
    const before = count()
    const page = await openPhone({ as, address })
    server.faults.add({ path: copy, drop: 'answer' })
    await tap(page)
    await says(page, '网络异常，请先确认是否已复制')
    await expect(page).toHaveURL(box)
    expect(count()).toBe(before + 1)
    await page.close()
  }
})

test('a draft without a picture, saved again after a lost answer, is one, and no older one', async ({
  openPhone,
  server,
}) => {
  const { id: ownerId } = personNamed(server.db, '林小满')
  const older = Array.from({ length: 11 }, (_, index) => `草稿${index}`)
  for (const title of older) await call(server, 'booth/add', { type: 0, title }, ownerId)
  const drafts = () =>
    server.db(stalls).filter((stall) => older.includes(stall.title) || stall.title === '没有图片的摊位')
  const page = await openPhone({ as: me, address: '/pages/CreateStall/StallFrom?type=0' })
  const save = topButton(page, '存草稿')
  await page.getByPlaceholder('请输入摊位名称').fill('没有图片的摊位')
  server.faults.add({ path: 'booth/add', drop: true })
  await save.click()
  await says(page, '网络中断')
  // Another phone has deleted the newest: an older one moves up among those that are looked through.
  server.db(stalls).remove(drafts().at(-1)!.id)
  server.faults.add({ path: 'booth/add', drop: 'answer' })
  await save.click()
  await says(page, '网络中断')
  await save.click()
  await says(page, '保存成功')
  expect(drafts().map(({ title }) => title)).toEqual([...older.slice(0, -1), '没有图片的摊位'])
})
