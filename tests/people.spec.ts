import type { Page } from '@playwright/test'
import { articles } from '../server/posts/articles'
import { people } from '../server/world/people'
import { call } from '../server/testing'
import { follows, relate, relations } from '../server/world/relations'
import { button, che, finger, me, pumpkin, says, scrollUntil, topButton } from './support/steps'
import { expect, test } from './support/test'

const profileOf = ({ id }: { id: number }) => `/pages/profile/ViewDetails?userId=${id}`
const posts = (page: Page) => page.getByTestId('feed-card')

test('a stranger is followed once and written to from their profile', async ({ openPhone, server }) => {
  const between = server
    .db(relations)
    .filter((one) => [one.userId, one.operateUserId].every((id) => id === che.id || id === pumpkin.id))
  for (const { id } of between) server.db(relations).remove(id)

  const b = await openPhone({ as: pumpkin.as })
  const a = await openPhone({ as: che.as, address: profileOf(pumpkin) })
  await a.getByRole('heading', { name: pumpkin.name }).waitFor()
  const figure = (name: string) => a.locator('.figure', { hasText: name }).locator('b')
  const fans = Number(await figure('粉丝').textContent())
  await expect(a.getByRole('button', { name: '粉丝' })).toHaveCount(0)
  server.faults.add({ path: 'userOperate/attention', delay: 400 })
  await topButton(a, '关注').dblclick()
  await says(a, '关注成功')
  await expect(topButton(a, '已关注')).toBeVisible()
  expect(server.requests.of('userOperate/attention')).toHaveLength(1)
  await expect(figure('粉丝')).toHaveText(String(fans + 1))

  const likes = Number(await figure('获赞与收藏').textContent())
  await button(a, '点赞').first().click()
  await expect(figure('获赞与收藏')).toHaveText(String(likes + 1))

  await topButton(a, '聊天').click()
  await expect(a.locator('.chat-topbar')).toContainText(pumpkin.name)
  await expect(a.locator('.chat-topbar')).toContainText('已关注')
  await a.getByPlaceholder('说点什么吧...').fill('你好')
  await a.getByPlaceholder('说点什么吧...').press('Enter')
  await expect(a.locator('.message-row')).toHaveText([/你好$/])

  await b.locator('.tab-bar').last().getByText('消息').click()
  const row = b.locator('.swipe-row').filter({ hasText: che.name })
  await expect(row).toContainText('你好')
  await row.click()
  await topButton(b, che.name).click()
  await expect(b).toHaveURL(/ViewDetails\?userId=11$/)
  await expect(b.getByRole('heading', { name: che.name })).toBeVisible()
})

test('whoever is blocked is out of sight on both sides until the block ends', async ({ openPhone, server }) => {
  const lime = { id: 2, name: '青柠汽水' }
  relate(server.db, 1, che.id, lime.id)
  const page = await openPhone({ as: che.as, address: profileOf(lime) })
  await expect(posts(page).first()).toBeVisible()

  const block = async (label: string, question: string) => {
    await topButton(page, '更多').click()
    await topButton(page, label).click()
    await expect(page.getByText(question)).toBeVisible()
    await topButton(page, '确定').click()
  }
  server.faults.add({ path: 'userOperate/blacklist', success: false, message: '服务器忙' })
  await block('拉黑', '确定将青柠汽水拉黑吗？')
  await says(page, '服务器忙')
  await expect(topButton(page, '已关注')).toBeVisible()
  await expect(posts(page).first()).toBeVisible()

  await block('拉黑', '确定将青柠汽水拉黑吗？')
  await expect(page.getByText('你已拉黑对方，无法查看对方的内容')).toBeVisible()
  await expect(posts(page)).toHaveCount(0)
  await expect(topButton(page, '关注')).toBeVisible()
  expect(follows(server.db, che.id, lime.id)).toBe(false)
  await topButton(page, '聊天').click()
  await says(page, '您已拉黑对方，无法发送消息')

  const theirs = await openPhone({ as: '13800138001', address: profileOf(che) })
  await expect(theirs.getByText('由于对方设置，您无法查看对方的内容')).toBeVisible()
  await topButton(theirs, '聊天').click()
  await says(theirs, '由于对方设置，您无法发送消息')

  await block('已拉黑', '确定将青柠汽水移出黑名单吗？')
  await expect(posts(page).first()).toBeVisible()
})

test('a block parts two people beneath a third one’s post as well, on both phones, until it ends', async ({
  openPhone,
  server,
}) => {
  const lime = { as: '13800138001', id: 2, name: '青柠汽水' }
  const publish = async (title: string, { id }: { id: number }) =>
    (await call<number>(server, 'article/pubArticle', { title, content: '今天的光真好' }, id)).data
  const articleId = await publish('大合照', pumpkin)
  const limesId = await publish('我的单人照', lime)
  const say = (content: string, { id }: { id: number }) =>
    call(server, 'articleInteract/comment', { articleId, content }, id)
  await say('第二排是我', che)
  await say('拍得真好', lime)

  const theirs = await openPhone({ as: lime.as, address: `/pages/article/article?id=${articleId}` })
  const hers = await openPhone({ as: che.as })
  const comments = (page: Page) => page.locator('.article-comment-item')
  const card = (title: string) => posts(hers).filter({ hasText: title }).first()
  await expect(comments(theirs)).toHaveCount(2)
  await expect(card('我的单人照')).toBeVisible()
  await card('大合照').click()
  await expect(comments(hers)).toHaveCount(2)

  // By his comment to his profile, to his post, and there he is blocked: all that lies beneath has to know.
  await topButton(hers, lime.name).click()
  await hers.locator('.page-host:not([inert])').getByTestId('feed-card').filter({ hasText: '我的单人照' }).click()
  await topButton(hers, lime.name).click()
  await topButton(hers, '更多').click()
  await topButton(hers, '拉黑').click()
  server.faults.add({ path: 'userOperate/blacklist', drop: 'answer' })
  await topButton(hers, '确定').click()
  await says(hers, '操作成功')
  const blocked = hers.locator('.page-host:not([inert])').getByText('你已拉黑对方，无法查看对方的内容')
  await hers.goBack()
  await expect(hers).toHaveURL(new RegExp(`article\\?id=${limesId}`))
  await expect(blocked).toBeVisible()
  await expect(topButton(hers, '关注')).toHaveCount(0)
  await hers.goBack()
  await expect(blocked).toBeVisible()
  await hers.goBack()
  await expect(comments(hers)).toHaveText([/第二排是我/])
  await expect(hers.getByText('共1条评论')).toBeVisible()

  await comments(theirs).getByText('第二排是我').click()
  await theirs.keyboard.type('在吗')
  await topButton(theirs, '发送').click()
  await says(theirs, '由于对方设置，您无法查看对方的内容')
  await expect(theirs.getByRole('textbox')).toHaveText('在吗')
  await theirs.reload()
  await expect(comments(theirs)).toHaveText([/拍得真好/])

  await hers.goBack()
  await expect(card('大合照')).toBeVisible()
  await expect(posts(hers).filter({ hasText: '我的单人照' })).toHaveCount(0)
  await hers.evaluate((address) => void (location.hash = address), '/pages/Setting/Blacklist')
  server.faults.add({ path: 'userOperate/cancelBlacklist', drop: 'answer' })
  await hers.getByRole('listitem').filter({ hasText: lime.name }).getByText('移除黑名单').click()
  await says(hers, '已移除')
  await hers.goBack()
  await expect(card('我的单人照')).toBeVisible()
  await card('大合照').click()
  await expect(comments(hers)).toHaveCount(2)
})

test('clearing out a long list of follows loses nobody from view', async ({ openPhone, server }) => {
  const everybody = server.db(people).filter(({ id }) => id !== che.id)
  for (const { id } of everybody) relate(server.db, 1, che.id, id)
  expect(everybody.length).toBeGreaterThan(25)

  server.faults.add({ path: 'userOperate/select', success: false, message: '服务器忙' })
  const page = await openPhone({ as: che.as, address: '/pages/profile/FollowFansList?type=follow' })
  const rows = page.getByRole('listitem')
  await topButton(page, '重新加载').click()
  await expect(rows.first()).toBeVisible()
  for (const index of [0, 1, 2]) {
    await rows.nth(index).getByText('取消关注').click()
    await expect(rows.nth(index).getByRole('button', { name: '关注', exact: true })).toBeVisible()
  }
  await expect(async () => {
    await rows.last().scrollIntoViewIfNeeded()
    await expect(page.getByText('没有更多了')).toBeVisible({ timeout: 200 })
  }).toPass()
  await expect(rows).toHaveCount(everybody.length)

  await rows.last().click()
  await expect(page).toHaveURL(/ViewDetails/)
  await page.goBack()
  await expect(rows).toHaveCount(everybody.length - 3)
  await expect(rows.getByRole('button', { name: '关注', exact: true })).toHaveCount(0)
})

test('one’s own posts stay where they are while one of them is read', async ({ openPhone, server }) => {
  const own = () => server.db(articles).filter(({ userId, originType }) => userId === che.id && !originType)
  const [post] = own()
  for (let id = 9001; id <= 9025; id++) server.db(articles).add({ ...post!, id })
  const count = own().length
  const page = await openPhone({ as: che.as, address: '/pages/profile/index' })
  await scrollUntil(posts(page), count)
  await posts(page).last().click()
  await expect(page).toHaveURL(/article\/article/)
  const renewed = page.waitForResponse(/getUserArticle/)
  await page.goBack()
  await renewed
  await expect(posts(page)).toHaveCount(count)
  await expect(posts(page).last()).toBeInViewport()

  // The list doesn't wait for the card above it: it would start anew under whoever reads on.
  const answer = server.faults.hold({ path: 'user/getUserInfo' })
  const refreshed = page.waitForResponse(/getUserArticle/)
  await page.getByRole('button', { name: '我的', exact: true }).click()
  await refreshed
  await scrollUntil(posts(page), count)
  answer()
  await expect(page.getByText('刷新中...')).toHaveCount(0)
  await expect(posts(page)).toHaveCount(count)
})

test('a personal code leads to its owner, and one’s own to the profile tab', async ({ openPhone }) => {
  const page = await openPhone({ as: che.as, address: '/pages/profile/index' })
  const scan = async (userId: number) => {
    await topButton(page, '扫一扫').click()
    await topButton(page, '输入内容').click()
    await page
      .getByPlaceholder('二维码或条形码里的文字')
      .fill(JSON.stringify({ type: 'userInfo', userId: `${userId}` }))
    await topButton(page, '确定').click()
  }
  await scan(che.id)
  await expect(page).toHaveURL(/profile\/index/)
  await scan(pumpkin.id)
  await expect(page.getByRole('heading', { name: pumpkin.name })).toBeVisible()
  await page.getByText(`ID : ${pumpkin.id}`).click()
  await expect(page.getByText('扫一扫二维码，查看我的个人主页')).toBeVisible()
  await expect(page.getByRole('img', { name: '二维码' })).toBeVisible()
})

test('the shortcuts scroll under a quick finger, and one that rests puts them in another order', async ({
  openPhone,
}) => {
  const page = await openPhone({ as: me, address: '/pages/profile/index' })
  const shortcuts = page.locator('.type-group .entries')
  const first = shortcuts.getByRole('button').first()
  await button(page, '编辑').click()
  const { y, height } = (await first.boundingBox())!
  const swipe = await finger(page, { height: y + height / 2 })
  await swipe(-120)
  await expect.poll(() => shortcuts.evaluate((strip) => strip.scrollLeft)).toBeGreaterThan(40)
  await expect(first).toHaveText('钱包')

  // A finger that comes down while the strip still rolls only stops it.
  await shortcuts.evaluate(async (strip) => {
    for (let before = -1; before !== strip.scrollLeft; await new Promise((next) => setTimeout(next, 100)))
      before = strip.scrollLeft
    strip.scrollTo(0, 0)
  })
  const drag = await finger(page, { height: y + height / 2, rest: 600 })
  await drag(75, 50)
  await expect(shortcuts.getByRole('button')).toHaveText([/抽送/, /钱包/, ...Array(6).fill(/./)])
  await page.reload()
  await expect(first).toHaveText('抽送')
})
