import { societyMembers } from '../server/society/societies'
import { button, me, says, topButton } from './support/steps'
import { expect, test } from './support/test'

test('an owner publishes into the society, pins the post and keeps order in it', async ({ openPhone, server }) => {
  const page = await openPhone({ as: me })
  await page.getByRole('tab', { name: '发现', exact: true }).click()
  await page.getByRole('button', { name: '社团', exact: true }).click()
  await expect(page.getByText('海边的画室')).toBeVisible()

  await page.getByRole('tab', { name: '社团动态' }).click()
  await expect(page.getByTestId('feed-card').last()).toBeVisible()
  await button(page, '发布').last().click()
  await page.getByRole('button', { name: '文字', exact: true }).last().click()
  await page.getByPlaceholder('添加标题').waitFor()
  await page.reload()
  await page.getByPlaceholder('添加标题').fill('周六一起画海')
  await page.getByPlaceholder('添加正文').fill('南门集合，带上颜料。')
  await expect(page.getByText('公开可见')).toHaveCount(0)
  await button(page, '发布动态').click()
  await expect(page).toHaveURL(/article\/article/)
  expect(server.requests.of('article/pubArticle')[0]!.body).toMatchObject({ originType: 1, originId: 1 })
  await topButton(page, '置顶').click()
  await page.reload()
  await expect(topButton(page, '取消置顶')).toBeVisible()
  await page.goBack()
  await page.getByRole('tab', { name: '社团动态' }).click()
  await expect(page.getByTestId('feed-card').filter({ hasText: '周六一起画海' }).last()).toBeVisible()

  const stranger = await openPhone({ as: '13800138002', address: '/pages/Societies/SocietiesHome?id=1' })
  await stranger.getByRole('tab', { name: '社团动态' }).click()
  const post = stranger.getByTestId('feed-card').filter({ hasText: '周六一起画海' })
  await expect(post.getByText('置顶')).toBeVisible()
  await post.click()
  await expect(stranger.getByText('南门集合，带上颜料。').last()).toBeVisible()
  await expect(button(stranger, '取消置顶')).toHaveCount(0)
})

test('people follow a society, apply with an answer and belong to one at most', async ({ openPhone, server }) => {
  const page = await openPhone({ as: '13800138013', address: '/pages/Societies/SocietiesHome?id=2' })
  await button(page, '关注').click()
  await says(page, '已关注')
  await button(page, '申请加入').click()
  await page.getByPlaceholder('你最宝贝的一个谷子是？').fill('第一枚吧唧')
  await button(page, '确定').click()
  await says(page, '申请已发送')
  await expect(page.getByText('发现更多社团...')).toBeVisible()
  await page.goto('/#/pages/Societies/SocietiesHome?id=2')
  await expect(topButton(page, '已申请')).toBeVisible()
  expect(server.requests.of('corporationApply/applyAdd')[0]!.body).toEqual({ corporationId: 2, answer: '第一枚吧唧' })

  const member = await openPhone({ as: me, address: '/pages/Societies/SocietiesHome' })
  await expect(button(member, '转让社团')).toBeVisible()
  await member.goto('/#/pages/Societies/SocietiesHome?id=2')
  await topButton(member, '申请加入').click()
  await says(member, '请先退出已加入的社团才可以进行申请')

  const removed = server.db(societyMembers).filter(({ userId }) => userId === 1)[0]!
  server.db(societyMembers).remove(removed.id)
  await topButton(member, '申请加入').click()
  await expect(member.getByPlaceholder('你最宝贝的一个谷子是？')).toBeVisible()

  const guest = await openPhone({ address: '/pages/Societies/SocietiesHome' })
  await expect(guest.getByText('发现更多社团...')).toBeVisible()
  expect(server.requests.of('corporation/myCorporation').some(({ userId }) => !userId)).toBe(false)
})

test('an owner leaves only after handing the society over, and may apply elsewhere then', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: me, address: '/pages/Societies/SocietiesHome' })
  await button(page, '转让社团').click()
  const heir = page.locator('li', { hasText: '海盐芝士' })
  await heir.getByRole('button', { name: '转让' }).click()
  server.faults.add({ path: 'corporation/changeCorporation', drop: 'answer' })
  await button(page, '确定').click()
  await button(page, '已加入').click()
  await button(page, '确定').click()
  await says(page, '已退出社团')
  await expect(page.getByText('发现更多社团...')).toBeVisible()
  await page.goto('/#/pages/Societies/SocietiesHome?id=3')
  await topButton(page, '申请加入').click()
  await says(page, '申请已发送')
})

test('a refused society can be corrected by its founder; until then nobody publishes into it', async ({
  openPhone,
}) => {
  const page = await openPhone({ as: '13800138028', address: '/pages/Societies/SocietiesHome' })
  await expect(page.getByText('审核失败...')).toBeVisible()
  await expect(button(page, '发布')).toHaveCount(0)
  await topButton(page, '编辑资料').click()
  await expect(page).toHaveURL(/CreateTeam\?id=5/)
})

test('the own society is known by the role in it, also where it was opened by its id', async ({ openPhone }) => {
  const page = await openPhone({ as: me })
  await page.route('**/corporation/getOne/*', async (route) => {
    const answer = await (await route.fetch()).json()
    const { userRole = null } = answer.data
    await route.fulfill({ json: { ...answer, data: { ...answer.data, userRole, joined: undefined } } })
  })
  await page.goto('/#/pages/Societies/SocietiesHome?id=1')
  await expect(page.getByText('海边的画室')).toBeVisible()
  await expect(topButton(page, '发布')).toBeVisible()
  await page.goto('/#/pages/Societies/SocietiesHome?id=2')
  await expect(page.getByText('谷子研究所').last()).toBeVisible()
  await expect(topButton(page, '发布')).toHaveCount(0)
})
