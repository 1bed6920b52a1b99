import { fileURLToPath } from 'node:url'
import type { Page } from '@playwright/test'
import { activities } from '../server/society/activities'
import { circles } from '../server/society/circles'
import { societies } from '../server/society/societies'
import { placeReview } from '../src/utils/codes'
import { writeStorage } from './support/browser'
import { button, che, me, pause, says, topButton } from './support/steps'
import { expect, test } from './support/test'

const picture = fileURLToPath(new URL('../server/pictures/post-01.webp', import.meta.url))

async function choosePicture(page: Page, label: string) {
  const chooser = page.waitForEvent('filechooser')
  await topButton(page, label).click()
  await (await chooser).setFiles(picture)
}

async function cropPicture(page: Page, label: string) {
  await choosePicture(page, label)
  await button(page, '完成').click()
  await expect(button(page, '完成')).toHaveCount(0)
  await expect(page.getByText('上传中')).toHaveCount(0)
}

/** Writes into a sheet: the row that opens it, the field's placeholder, the text. */
async function write(page: Page, row: RegExp, placeholder: string, text: string) {
  await page.getByRole('button', { name: row }).click()
  await page.getByPlaceholder(placeholder).last().fill(text)
  await topButton(page, '确认').click()
}

test('a society is founded once, although the first answer got lost, and opens when it is approved', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: che.as, address: '/pages/Societies/SocietiesHome' })
  await button(page, '创建社团').click()
  const submit = topButton(page, '创建社团')
  await expect(page.getByText('《社团须知》')).toBeVisible()
  await submit.click()
  await says(page, '请上传社团头像')

  await cropPicture(page, '上传头像')
  await write(page, /^社团名称/, '请输入社团名称', '午夜配音社')
  await cropPicture(page, '上传背景')
  await write(page, /^社团简介/, '请输入社团简介', '睡不着的人来念台词')
  await page.getByRole('button', { name: '选择社团类型' }).click()
  await button(page, '画画').click()
  await page.getByRole('button', { name: /^加入方式/ }).click()
  await page.getByRole('radio', { name: '回答问题加入' }).click()
  await submit.click()
  await says(page, '请输入加入问题')
  await write(page, /^加入问题/, '请输入加入问题', '你最喜欢的声音是？')
  await submit.click()
  await says(page, '请同意创建社团须知')
  await page.getByRole('checkbox').click()

  const goOn = server.faults.hold({ path: 'corporation/create', drop: 'answer' })
  await submit.click()
  await topButton(page, '返回').click()
  await button(page, '继续等待').click()
  goOn()
  await expect.poll(() => server.requests.of('corporation/create').length).toBeGreaterThan(0)
  await expect(submit).toHaveAttribute('aria-busy', 'false')
  await write(page, /^社团名称/, '请输入社团名称', '深夜配音社')
  const goOnAgain = server.faults.hold({ path: 'corporation/update' })
  await submit.click()
  await expect.poll(() => server.requests.of('corporation/update').length).toBe(1)
  await topButton(page, '返回').click()
  await expect(page.getByText('正在提交，离开后仍会生效')).toBeVisible()
  await button(page, '继续等待').click()
  goOnAgain()
  await expect(page.getByText('社团已创建，名称不能修改')).toBeVisible()
  await button(page, '确定').dblclick()
  await says(page, '创建成功')
  const founded = server.db(societies).filter(({ name }) => name === '午夜配音社')
  expect(founded).toHaveLength(1)
  expect(founded[0]).toMatchObject({ question: '你最喜欢的声音是？', checkStatus: placeReview.waiting })
  await expect(page.getByText('待审核')).toBeVisible()
  await expect(button(page, '发布')).toHaveCount(0)

  founded[0]!.checkStatus = placeReview.approved
  await page.reload()
  await expect(button(page, '发布')).toBeVisible()
})

test('whoever edits a circle reads why it was refused, loses nothing, and sees the change on its card', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: me, address: '/pages/circle/HomeCircle?id=1' })
  await expect(button(page, '编辑资料')).toBeVisible()
  server.faults.add({ path: 'circleGroup/getOne', message: '稍后再试' })
  await button(page, '编辑资料').click()
  await button(page, '重新加载').click()
  await expect(page.getByRole('button', { name: /^圈子名称/ })).toBeDisabled()

  await page.getByRole('button', { name: /^圈子简介/ }).click()
  const introduction = page.getByPlaceholder('请输入社团简介')
  await expect(introduction).toHaveValue(/^上海和周边的同好/)
  await introduction.fill('上海和周边的同好，约展、拼车、捡同担！')
  await button(page, '确认').click()
  await page.getByRole('checkbox').click()
  server.faults.add({ path: 'circleGroup/update', message: '简介含有违规内容' })
  await button(page, '更新资料').click()
  await says(page, '简介含有违规内容')
  await button(page, '更新资料').click()
  await expect(page.getByText('更新成功')).toBeVisible()
  await button(page, '确定').click()
  await expect(page.getByText('上海和周边的同好，约展、拼车、捡同担！')).toBeVisible()
  expect(server.db(circles).find(1)).toMatchObject({ name: '上海同好' })
})

/** One day, the first that may be picked. */
async function pickDays(page: Page) {
  for (const box of ['请输入开始时间', '请输入结束时间']) {
    await button(page, box).click()
    await topButton(page, '确定').click()
    await expect(page.getByRole('listbox')).toHaveCount(0)
  }
}

test('a draft whose days are over is not published before others are picked', async ({ openPhone, server }) => {
  const day = (time: string) => `2026-01-10 ${time}`
  const draft = { title: '冬日速写', content: '带水', startTime: day('00:00:00'), endTime: day('23:59:59') }
  const page = await openPhone({
    as: me,
    address: '/pages/Societies/PostEvent',
    prepare: (context) => writeStorage(context, server.url, { activity_draft_1: draft }),
  })
  const isOver = '活动时间已过，请重新选择'
  await topButton(page, '发布活动').click()
  await says(page, isOver)
  await page.locator('button.calendar').click()
  await button(page, '确定').click()
  await says(page, isOver)
  // Its end lies before the new start, and goes.
  for (const box of ['2026-01-10', '请输入结束时间']) {
    await button(page, box).first().click()
    await topButton(page, '确定').click()
    await expect(page.getByRole('listbox')).toHaveCount(0)
  }
  await button(page, '确定').click()
  await topButton(page, '发布活动').click()
  await expect.poll(() => server.db(activities).filter((row) => row.title === draft.title)).toHaveLength(1)
})

test('an activity that could not be kept stays, one that was goes on later, and its notes and days read as written', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: me, address: '/pages/Societies/SocietiesHome' })
  await page.getByRole('tab', { name: '社团管理' }).click()
  const compose = page.getByRole('button', { name: '发布活动' }).first()
  await compose.click()
  const title = page.getByPlaceholder('添加标题')
  await title.fill('灯塔速写')
  await page.getByPlaceholder('添加正文').fill('带水\n带帽子\na<b 也来')

  const days = page.locator('button.calendar')
  await days.click()
  await button(page, '请输入结束时间').click()
  await says(page, '请先选择开始时间')
  await pickDays(page)
  // Picked days that nobody has confirmed are not those of the activity.
  await pause(page)
  await page.mouse.click(180, 60)
  await expect(days).toHaveText('请选择时间')
  await days.click()
  await pickDays(page)
  await button(page, '确定').click()
  await expect(days).toContainText(/^(\d{4}-\d\d-\d\d) - \1$/)

  // Beside the question is no answer.
  await page.goBack()
  await expect(button(page, '直接退出')).toBeVisible()
  await expect(page.locator('.just-asked')).toHaveCount(0)
  await page.mouse.click(180, 60)
  await expect(button(page, '直接退出')).toHaveCount(0)

  server.faults.add({ path: 'activity/draft', message: '稍后再试' })
  await page.goBack()
  await button(page, '保存草稿').click()
  await says(page, '稍后再试')
  await expect(title).toHaveValue('灯塔速写')
  await page.goBack()
  await button(page, '保存草稿').click()
  await says(page, '保存草稿成功')
  await expect(title).toHaveCount(0)

  await compose.click()
  await expect(title).toHaveValue('灯塔速写')
  await expect(days).toHaveText(/ - /)
  server.faults.add({ path: 'activity/create', drop: 'answer' })
  const publish = topButton(page, '发布活动')
  await publish.click()
  await expect.poll(() => server.requests.of('activity/create').length).toBe(1)
  await expect(publish).toHaveAttribute('aria-busy', 'false')
  await title.fill('灯塔夜写')
  await publish.click()
  await says(page, '活动已经发布')
  await expect(title).toHaveValue('灯塔夜写')
  await title.fill('灯塔速写')
  server.faults.add({ path: 'activity/select', delay: 500 })
  await publish.dblclick()
  await expect(title).toHaveCount(0)
  expect(server.db(activities).filter((row) => row.title === '灯塔速写' && !row.isDraft)).toHaveLength(1)
  await compose.click()
  await expect(title).toHaveValue('')
  await page.goBack()
  await button(page, '直接退出').click()

  await page.getByRole('tab', { name: '活动', exact: true }).click()
  const card = page.getByRole('button', { name: '灯塔速写' })
  const range = /(\d{4}-\d\d-\d\d) ?- ?\1/
  await expect(card).toContainText(range)
  await expect(card).toContainText('已参与 0人')
  await card.click()
  const notes = page.locator('.activity-notes p')
  expect(await notes.innerText()).toBe('带水\n带帽子\na<b 也来')
  await expect(page.locator('.activity-fact').first()).toContainText(range)
})

test('an activity whose answer got lost after its page is there again, and published once more it is still one', async ({
  openPhone,
  server,
}) => {
  const day = { startTime: '2099-01-10 00:00:00', endTime: '2099-01-10 23:59:59' }
  const page = await openPhone({
    as: me,
    address: '/pages/Societies/SocietiesHome',
    prepare: (context) => writeStorage(context, server.url, { activity_draft_1: { content: '带水', ...day } }),
  })
  await page.getByRole('tab', { name: '社团管理' }).click()
  const compose = page.getByRole('button', { name: '发布活动' }).first()
  await compose.click()
  const title = page.getByPlaceholder('添加标题')
  await title.fill('大厅速写')
  const goOn = server.faults.hold({ path: 'activity/create', drop: 'answer' })
  await topButton(page, '发布活动').click()
  await topButton(page, '返回').click()
  await button(page, '离开').click()
  await expect(title).toHaveCount(0)
  goOn()
  await says(page, '网络中断')
  await compose.click()
  await expect(title).toHaveValue('大厅速写')
  await topButton(page, '发布活动').click()
  await expect(title).toHaveCount(0)
  expect(server.db(activities).filter((row) => row.title === '大厅速写')).toHaveLength(1)
})

test('a post written into a circle stands first among the newest, and is edited, not doubled', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: me, address: '/pages/circle/HomeCircle?id=1' })
  await page.getByRole('tab', { name: '最新' }).click()
  await expect(page.getByTestId('feed-card').first()).toBeVisible()
  await button(page, '发布').click()
  await button(page, '图文').click()
  const title = page.getByPlaceholder('添加标题')
  await title.fill('周日拼车去展')
  await page.getByPlaceholder('添加正文').fill('还有两个座位')
  await button(page, '发布动态').click()
  await says(page, '请添加图片')
  await choosePicture(page, '添加图片')
  await expect(button(page, '查看第1张图片')).toBeVisible()
  await button(page, '发布动态').click()
  const newest = page.getByTestId('feed-card').first()
  await expect(newest).toContainText('周日拼车去展')
  expect(server.requests.of('article/pubArticle')[0]!.body).toMatchObject({ originType: 2, originId: '1', type: '0' })

  await newest.click()
  await topButton(page, '更多').click()
  await button(page, '编辑').click()
  await expect(title).toHaveValue('周日拼车去展')
  await title.fill('周日拼车去展，满了')
  await page.goBack()
  await button(page, '保存并退出').click()
  await expect(title).toHaveCount(0)
  await page.goBack()
  await expect(newest).toContainText('周日拼车去展，满了')
  await expect(page.getByTestId('feed-card').filter({ hasText: '周日拼车' })).toHaveCount(1)
})
