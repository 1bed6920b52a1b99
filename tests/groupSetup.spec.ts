import { groupBuyNamed, groupBuys, newGroupBuy } from '../server/groupBuy/groupBuys'
import { groupGoods } from '../server/groupBuy/goods'
import { people, personNamed } from '../server/world/people'
import { addPicture, button, goodsCards, pause, says, sellFirstGoods, topButton } from './support/steps'
import { expect, test } from './support/test'

const leader = '13800138003'

test('a leader gets from nothing to a published group-buy, and is told what is missing', async ({
  openPhone,
  server,
}) => {
  // Some servers write what is true as a number.
  Object.assign(server.db(people).find(personNamed(server.db, '团长阿柚').id)!, { adult: 1 })
  const page = await openPhone({ as: leader, address: '/pages/group/index' })
  const before = server.db(groupBuys).all().length
  await button(page, '发起').click()
  await page.getByRole('button', { name: '普通拼团' }).click()
  await button(page, '下一步').click()
  await says(page, '请填写标题')
  await page.getByPlaceholder('添加标题').fill('星海第四弹徽章')
  await button(page, '下一步').click()
  await says(page, '请上传至少一张图片')
  await addPicture(page, '添加图片')
  await expect(page.getByRole('button', { name: '查看第1张图片' })).toBeVisible()

  // However often it is tapped on a slow line, one group-buy comes of it.
  server.faults.add({ path: 'groupon/create', delay: 1000 })
  await button(page, '下一步').dblclick()
  await expect(page).toHaveURL(/GroupCommodity\/index/)
  expect(server.requests.of('groupon/create')).toHaveLength(1)

  // Its place is taken by the button that adds a goods.
  await topButton(page, '去添加商品').dblclick()
  await pause(page)
  await topButton(page, '添加商品').click()
  const card = goodsCards(page)
  await expect(card).toHaveCount(1)
  await card.getByRole('button', { name: '上架' }).click()
  await says(page, '请输入商品名称')
  await sellFirstGoods(page, { name: '星空徽章', price: '18.5', stock: '100' })

  await topButton(page, '下一步').click()
  await topButton(page, '发布拼团').click()
  await says(page, '请选择收款方式')
  await page.getByText('收款方式').last().click()
  await expect(page.getByRole('radio', { name: '个人收款' })).toBeEnabled()
  await page.getByRole('radio', { name: '平台收款' }).click()
  await button(page, '确定').click()
  await topButton(page, '发布拼团').click()
  await expect(page).toHaveURL(/GroupOrderdetails\/index\?groupId=/)

  const [created, ...more] = server.db(groupBuys).all().slice(before)
  expect(more).toEqual([])
  expect(created).toMatchObject({ published: true, status: 1, payType: 0, title: '星海第四弹徽章' })
  expect(server.db(groupGoods).filter((row) => row.shopId === created!.id)).toMatchObject([
    { name: '星空徽章', price: 1850, residue: 100, status: 1 },
  ])
})

test('the first form keeps what later pages have saved, and its drafts', async ({ openPhone, server }) => {
  const draft = groupBuyNamed(server.db, '星海挂件（复制）')
  const page = await openPhone({ as: leader, address: `/pages/StartGroup/index?groupId=${draft.id}` })
  await page.getByPlaceholder('添加标题').fill('星海挂件')
  await button(page, '下一步').click()
  await expect(topButton(page, '去添加商品')).toBeVisible()
  await topButton(page, '下一步').click()
  await expect(topButton(page, '发布拼团')).toBeVisible()
  await page.getByText('付款方式').last().click()
  await page.getByRole('radio', { name: '定尾' }).click()
  await button(page, '确定').click()
  await says(page, '请输入固定比例')
  await page.getByLabel('固定比例').fill('75')
  await says(page, '百分比不能大于50')
  await expect(page.getByLabel('固定比例')).toHaveValue('50')
  await button(page, '确定').click()
  await expect(page.locator('.cell-row', { hasText: '付款方式' })).toContainText('定尾')
  await topButton(page, '存草稿').click()
  await says(page, '保存成功')
  expect(draft).toMatchObject({ title: '星海挂件', payType: 1, payPercent: 50 })

  await page.goto(`/#/pages/StartGroup/index?groupId=${draft.id}`)
  // By its role: the first form lies hidden beneath and keeps its own title.
  const title = page.getByRole('textbox', { name: '标题' })
  await title.fill('星海挂件二')
  draft.notice = '在另一台手机上写的'
  server.faults.add({ path: 'groupon/draft', code: 400, message: '标题含有违规内容' })
  await topButton(page, '存草稿').click()
  await says(page, '标题含有违规内容')
  await expect(title).toHaveValue('星海挂件二')
  await topButton(page, '存草稿').click()
  await expect.poll(() => draft.title).toBe('星海挂件二')
  expect(draft).toMatchObject({ payType: 1, payPercent: 50, notice: '在另一台手机上写的', published: false })
})

test('a draft is deleted wherever it stands in the box, but not what was published since', async ({
  openPhone,
  server,
}) => {
  const oldest = groupBuyNamed(server.db, '星海挂件（复制）')
  const drafts = Array.from({ length: 11 }, (_, index) =>
    server.db(groupBuys).add(newGroupBuy(oldest.ownerId, { title: `第${index + 1}弹` })),
  )
  const page = await openPhone({ as: leader, address: '/pages/group/draftbox' })
  const row = (title: string) => page.locator('.content-list-item', { hasText: title })
  const remove = async (title: string) => {
    await row(title).getByRole('button', { name: '删除' }).click()
    await button(page, '确定').click()
  }
  await expect(row('第4弹')).toBeVisible()
  drafts[3]!.published = true
  await remove('第4弹')
  await says(page, '拼团已发布')
  await remove(oldest.title)
  await expect.poll(() => server.db(groupBuys).find(oldest.id)).toBeUndefined()
  expect(server.db(groupBuys).find(drafts[3]!.id)).toBeDefined()
})

test('whether there is anything to give along is found out as soon as the line is back', async ({
  openPhone,
  server,
}) => {
  const { id } = groupBuyNamed(server.db, '星海挂件（复制）')
  server.faults.add({ path: 'grouponGoodsMaster/select', drop: true })
  const page = await openPhone({ as: leader, address: `/pages/GroupSetting/index?groupId=${id}` })
  await expect(page.getByText('满赠设置')).toBeVisible()
  await expect(page.getByText('满赠设置')).toHaveCount(0)
})

test('a look back at the goods costs no settings', async ({ openPhone, server }) => {
  const draft = groupBuyNamed(server.db, '星海挂件（复制）')
  const page = await openPhone({ as: leader, address: `/pages/GroupCommodity/index?groupId=${draft.id}` })
  await topButton(page, '下一步').click()
  await expect(topButton(page, '发布拼团')).toBeVisible()
  // There is nothing that could be given along.
  await expect(page.getByText('满赠设置')).toHaveCount(0)
  await page.goBack()
  await expect(page).toHaveURL(/GroupCommodity/)

  Object.assign(server.db(groupGoods).filter((row) => row.shopId === draft.id)[0]!, { status: 1, gift: 1 })
  Object.assign(draft, { paymentType: 1, payTypeOne: '/app/files/old-code.png' })
  await topButton(page, '下一步').click()
  await expect(page.getByText('满赠设置')).toBeVisible()
  await page.getByText('优先购买设置').last().click()
  // Anywhere on the row, not only on its mark.
  await page.getByText('分钟内, 只能团长下单').click()
  await button(page, '确定').click()
  await says(page, '请输入时间')
  const minutes = page.getByLabel('优先时间：团长下单')
  await minutes.focus()
  await minutes.blur()
  await expect(minutes).toHaveValue('1')
  await minutes.fill('45')
  await says(page, '时间不能大于30分钟')
  await button(page, '确定').click()
  await expect(page.locator('.cell-row', { hasText: '优先购买设置' })).toContainText('团长优先')
  // Whoever leaves and gets no answer may go on at once.
  server.faults.add({ path: 'groupon/draft', drop: true })
  server.faults.hold({ path: 'groupon/selectDraftData' })
  await page.goBack()
  await button(page, '保存').click()
  await says(page, '网络中断')
  await page.goBack()
  await button(page, '保存').click()
  await expect(page).toHaveURL(/GroupCommodity/)
  expect(draft).toMatchObject({ preemptionType: 1, preemptionTime: 30, published: false })
  // The platform collects: the leader's own code goes nowhere.
  expect(server.requests.of('groupon/draft').at(-1)!.body).toMatchObject({ paymentType: 1, payTypeOne: null })
})

test('a group-buy that was published without anybody hearing of it leads to its shop, whatever is tapped next', async ({
  openPhone,
  server,
}) => {
  const { ownerId, files } = groupBuyNamed(server.db, '星海挂件（复制）')
  const page = await openPhone({ as: leader })
  const publish = topButton(page, '发布拼团')
  const leave = async () => {
    await topButton(page, '返回').click()
    await button(page, '保存').click()
  }
  for (const next of [() => publish.click(), () => topButton(page, '存草稿').click(), leave]) {
    const draft = server.db(groupBuys).add(newGroupBuy(ownerId, { title: '星海挂件', files, paymentType: 1 }))
    await page.goto(`/#/pages/GroupSetting/index?groupId=${draft.id}`)
    server.faults.add({ path: 'groupon/publish', drop: 'answer' })
    // Nor can the page look what became of it.
    server.faults.add({ path: 'groupon/selectDraftData', message: '系统繁忙' })
    await publish.click()
    await says(page, '系统繁忙')
    await page.getByText('拼团群设置').last().click()
    await page.getByRole('radio', { name: '成团后进入群聊' }).click()
    await next()
    await says(page, '拼团已发布，刚才的修改没有保存')
    await expect(page).toHaveURL(`/#/pages/GroupOrderdetails/index?groupId=${draft.id}`)
    expect(draft).toMatchObject({ published: true, groupChat: 0 })
  }
})

test('only the verified start a group-buy, from the moment that they are', async ({ openPhone, server }) => {
  const page = await openPhone({ as: '13800138016', address: '/pages/group/GroupTypeSelection' })
  const plain = page.getByRole('button', { name: '普通拼团' })
  await plain.click()
  await says(page, '请等待实名认证通过，暂不能创建')
  server.db(people).find(personNamed(server.db, '白桃乌龙').id)!.certifyStatus = 2
  await plain.click()
  await expect(page).toHaveURL(/StartGroup/)

  const stranger = await openPhone({ as: '13800138014', address: '/pages/group/GroupTypeSelection' })
  await stranger.getByRole('button', { name: '普通拼团' }).click()
  await button(stranger, '去认证').click()
  await expect(stranger).toHaveURL(/RealNameVerification/)
})

test('nobody who is an admin is made one again because the list of them was lost', async ({ openPhone, server }) => {
  const { id } = groupBuyNamed(server.db, '星海第三弹徽章拼团')
  server.faults.add({ path: 'grouponPreemption/select', code: 400, message: '管理员读取失败' })
  const page = await openPhone({ as: leader, address: `/pages/GroupSetting/GroupManagement?groupId=${id}` })
  const row = page.locator('li', { hasText: '小明明' })
  await row.getByRole('button', { name: '添加', exact: true }).click()
  await expect(row.getByRole('button', { name: '已添加' })).toBeVisible()
  await expect(page.getByRole('checkbox')).toHaveCount(0)
})

test('an admin may do what was ticked, and no more once removed', async ({ openPhone, server }) => {
  const { id } = groupBuyNamed(server.db, '夏日祭浴衣立牌')
  const page = await openPhone({ as: leader, address: `/pages/GroupSetting/GroupManagement?groupId=${id}` })
  const row = page.locator('li', { hasText: '小鹿' })
  // Twice, as the impatient do: the second tap closes nothing.
  await row.getByRole('button', { name: '添加' }).dblclick()
  await page.getByRole('checkbox', { name: '编辑商品' }).click()
  await button(page, '确定').last().click()
  await expect(row.getByRole('button', { name: '已添加' })).toBeVisible()
  await expect(page.locator('li', { hasText: '群' })).toHaveCount(0)

  const helper = await openPhone({ as: '13800138006', address: `/pages/GroupCommodity/index?groupId=${id}&edit=1` })
  const name = helper.getByLabel('商品名').first()
  await name.fill('浴衣立牌（再版）')
  await name.blur()
  const first = () => server.db(groupGoods).filter((goods) => goods.shopId === id)[0]!
  await expect.poll(() => first().name).toBe('浴衣立牌（再版）')

  await row.getByRole('button', { name: '已添加' }).click()
  await button(page, '确定').last().click()
  await says(page, '移除成功')
  await name.fill('浴衣立牌（三版）')
  await name.blur()
  await says(helper, '无操作权限')
  await expect(name).toHaveValue('浴衣立牌（三版）')
  await expect(helper.getByRole('button', { name: '未保存，点击重试' })).toBeVisible()
  expect(first().name).toBe('浴衣立牌（再版）')
})
