import { readFileSync } from 'node:fs'
import type { Page } from '@playwright/test'
import type { RunningServer } from '../server'
import { createGroup, sendGroupMessage } from '../server/chat/rules'
import { chatFriends, chatGroups } from '../server/chat/chats'
import { files } from '../server/world/files'
import { people } from '../server/world/people'
import { writeStorage } from './support/browser'
import { bubbles, button, che, connected, fileOnDisk, leaveAndReturn, pumpkin, says } from './support/steps'
import { expect, test } from './support/test'

const messageTab = '/pages/message/index'
const chatOf = (groupId: number) => `/pages/message/group-chat?groupId=${groupId}`

const lime = { as: '13800138001', id: 2, name: '青柠汽水' }

const confirm = (page: Page) => button(page, '确定').click()

const personOf = (server: RunningServer, id: number) => server.db(people).find(id)!

/** Its owner is 南瓜不是瓜. */
const makeGroup = (server: RunningServer, groupName = '满100%的快乐', memberUserIds = [che.id, lime.id]) =>
  createGroup(server, personOf(server, pumpkin.id), { groupName, groupAvatarUrl: '', notice: '', memberUserIds }).id

const write = (server: RunningServer, from: number, groupId: number, text: string) =>
  sendGroupMessage(server, personOf(server, from), {
    groupId,
    content: JSON.stringify({ type: 'text', content: text }),
    clientMsgId: '',
  })

async function choosePicture(page: Page, control: string | RegExp, name: string) {
  const choosing = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: control }).click()
  const buffer = readFileSync('public/static/images/logo/102x102.png')
  await (await choosing).setFiles({ name, mimeType: 'image/png', buffer })
}

test('a group begins once with the chosen friends, also where the answer got lost, and appears in their lists', async ({
  openPhone,
  server,
}) => {
  const a = await openPhone({ as: '13800138000', address: messageTab })
  const b = await openPhone({ as: lime.as, address: messageTab })
  await connected(server, 1)
  await connected(server, lime.id)
  await button(a, '发起聊天').click()
  await a.getByText('拉好友建立群聊会话').click()

  const friend = (name: string) => a.getByRole('checkbox', { name })
  const create = button(a, '创建')
  await a.getByPlaceholder('请输入群名称').fill('   ')
  await friend('小鹿').click()
  await friend('小鹿').click()
  await expect(a.getByText('已选 0 人')).toBeVisible()
  await friend('小鹿').click()
  await a.getByPlaceholder('搜索好友昵称').fill('柠')
  await friend(lime.name).click()
  await expect(a.getByText('已选 2 人')).toBeVisible()
  await expect(create).toBeDisabled()
  await a.getByPlaceholder('请输入群名称').fill('夜跑小队')
  server.faults.add({ path: 'file/upload', delay: 1500 })
  await choosePicture(a, '群头像', 'me.jpeg')
  await expect(a.getByText('上传中', { exact: true })).toBeVisible()
  await expect(create).toBeDisabled()
  server.faults.add({ path: 'create_group', drop: 'answer' })
  await create.click()
  await says(a, '创建群聊超时，请稍后重试')
  await create.click()
  await says(a, '群聊创建成功')
  const made = server.db(chatGroups).filter(({ groupName }) => groupName === '夜跑小队')
  expect(made).toMatchObject([{ groupAvatarUrl: expect.stringContaining('/') }])
  await expect(a.getByText('夜跑小队')).toBeVisible()

  const row = b.locator('.swipe-row').filter({ hasText: '夜跑小队' })
  await expect(row).toBeVisible()
  await row.click()
  await b.getByPlaceholder('说点什么吧...').fill('几点到')
  await b.getByPlaceholder('说点什么吧...').press('Enter')
  await expect(a.locator('.swipe-row').filter({ hasText: '夜跑小队' })).toContainText(`${lime.name}: 几点到`)
})

test('a group that was opened on a broken line is called by its name once the line is back', async ({
  openPhone,
  server,
}) => {
  const groupId = makeGroup(server)
  server.faults.add({ path: 'chatGroup/getOne', drop: true, times: 2 })
  const page = await openPhone({ as: lime.as, address: chatOf(groupId) })
  await expect(page.locator('.chat-topbar')).toContainText('群聊')
  await expect(page.locator('.chat-topbar')).toContainText('满100%的快乐')
})

test('what was cleared stays away, and what came while the line was down is there once', async ({
  openPhone,
  server,
}) => {
  const group = makeGroup(server)
  write(server, pumpkin.id, group, '第一句')
  const page = await openPhone({ as: che.as, address: chatOf(group) })
  await expect(bubbles(page)).toHaveText([/南瓜不是瓜\s*第一句/])

  await button(page, '聊天设置').click()
  await page.getByText('清空聊天记录').click()
  // What comes while the question stands there has been read by nobody.
  write(server, pumpkin.id, group, '等等')
  await expect(bubbles(page)).toHaveCount(2)
  await confirm(page)
  await says(page, '已清除聊天记录')
  await button(page, '返回').last().click()
  await expect(bubbles(page)).toHaveText([/南瓜不是瓜\s*等等/])

  server.cutSockets(che.id)
  write(server, pumpkin.id, group, '到了吗')
  write(server, lime.id, group, '到了吗')
  await expect(bubbles(page)).toHaveText([/等等/, /南瓜不是瓜\s*到了吗/, /青柠汽水\s*到了吗/])
  await page.reload()
  await expect(bubbles(page)).toHaveCount(3)
})

test('somebody who joins by a code changes their own settings, not those of whoever showed it', async ({
  openPhone,
  server,
}) => {
  const group = makeGroup(server, undefined, [lime.id])
  const rowOf = (ownerId: number) =>
    server
      .db(chatFriends)
      .all()
      .find((row) => row.ownerId === ownerId && row.type === 1 && row.friendId === group)!
  // Who writes with a person of the group's number has two rows for it, and the server finds the older one.
  const withNamesake = {
    ownerId: che.id,
    friendId: group,
    type: 0 as const,
    isTop: false,
    hidden: false,
    createTime: 1,
  }
  server.db(chatFriends).add({ ...withNamesake, noDisturb: false })
  // Anybody can draw a code that names the group as they like.
  const code = { type: 'Message_group', groupId: `${group}`, groupName: '官方福利群', groupAvatar: '/static/logo.png' }

  const page = await openPhone({ as: che.as, address: '/pages/profile/index' })
  await button(page, '扫一扫').click()
  await button(page, '输入内容').click()
  await page
    .getByPlaceholder('二维码或条形码里的文字')
    .fill(JSON.stringify({ ...code, itemId: `${rowOf(pumpkin.id).id}` }))
  await confirm(page)
  await expect(page.locator('.chat-topbar')).toContainText('满100%的快乐')
  await expect(page.locator('.chat-topbar .who img')).not.toHaveAttribute('src', '/static/logo.png')
  await button(page, '聊天设置').click()
  await page.getByText('消息免打扰设置').click()
  await expect.poll(() => rowOf(che.id).noDisturb).toBe(true)
  expect(rowOf(pumpkin.id).noDisturb).toBe(false)
})

test('the owner names the group, removes a member and dissolves it; the others can only read', async ({
  openPhone,
  server,
}) => {
  const group = makeGroup(server)
  const owner = await openPhone({ as: pumpkin.as, address: messageTab })
  await owner.getByText('满100%的快乐').click()
  await button(owner, '聊天设置').click()
  await owner.getByText('群聊名称').click()
  await owner.getByRole('textbox', { name: '群聊名称' }).fill(' 打八折% ')
  await button(owner, '保存').click()
  await expect(owner.getByText('打八折%')).toBeVisible()
  await button(owner, '返回').last().click()
  await expect(owner.locator('.chat-topbar')).toContainText('打八折%')
  await button(owner, '聊天设置').click()

  await choosePicture(owner, /群聊头像/, 'new.jpeg')
  await expect(owner.getByText('仅支持上传 png、jpg 格式图片')).toBeVisible()
  await choosePicture(owner, /群聊头像/, 'NEW.PNG')
  await says(owner, '修改成功')
  expect(server.db(chatGroups).find(group)!.groupAvatarUrl).not.toBe('')

  const removed = await openPhone({ as: che.as, address: chatOf(group) })
  await connected(server, che.id)
  await owner.getByText('群成员管理').click()
  await expect(button(owner, '移除')).toHaveCount(2)
  await owner.locator('li').filter({ hasText: che.name }).getByText('移除').click()
  await confirm(owner)
  await says(owner, '移除成功')
  await expect(owner.getByText(che.name)).toHaveCount(0)
  await button(owner, '返回').last().click()

  // Some servers leave out what is nothing.
  await removed.route(/chatGroup\/getOne/, async (route) => {
    const answer = await (await route.fetch()).json()
    await route.fulfill({ json: { ...answer, data: { ...answer.data, memberRole: undefined } } })
  })
  await removed.getByPlaceholder('说点什么吧...').fill('我到了')
  await removed.getByPlaceholder('说点什么吧...').press('Enter')
  await says(removed, '您已不在群聊中')
  await expect(removed.getByText('您已不在群聊中!')).toBeVisible()
  await expect(removed.getByPlaceholder('说点什么吧...')).toHaveCount(0)
  await button(removed, '聊天设置').click()
  await expect(removed.getByText('您已不再群聊内')).toBeVisible()

  const member = await openPhone({ as: lime.as, address: `/pages/message/GroupChatSettings?groupId=${group}` })
  await expect(member.getByText('退出群聊')).toBeVisible()
  await member.getByText('群聊公告').click()
  await expect(member.getByRole('textbox', { name: '群聊公告' })).not.toBeEditable()
  await expect(button(member, '保存')).toHaveCount(0)

  await owner.getByText('解散群聊').click()
  await confirm(owner)
  await expect(owner).toHaveURL(/message\/index/)
  await member.goto(`/#${chatOf(group)}`)
  await member.reload()
  await expect(member.getByText('群聊已解散!')).toBeVisible()
})

test('a changed notice is left with a question, and then forgotten', async ({ openPhone, server }) => {
  const group = makeGroup(server)
  const page = await openPhone({ as: pumpkin.as, address: `/pages/message/GroupChatSettings?groupId=${group}` })
  const notice = page.getByRole('textbox', { name: '群聊公告' })
  const open = () => page.getByRole('button', { name: '群聊公告' }).click()
  await open()
  const published = await notice.inputValue()
  await notice.fill('周日南门集合')
  await button(page, '返回').last().click()
  await confirm(page)
  await expect(notice).toHaveCount(0)
  await open()
  await expect(notice).toHaveValue(published)
  // Typed back, it may still stand there.
  await notice.fill('周六南门集合')
  server.faults.add({ path: 'chatGroup/updateNotice', drop: 'answer' })
  await button(page, '保存').click()
  await says(page, '网络中断')
  await notice.fill(published)
  await page.goBack()
  await expect(page.getByText('刚才的提交没有收到回复，可能已经生效。修改还没有保存，确定放弃吗？')).toBeVisible()
  await button(page, '取消').click()
  await notice.fill('周六南门集合')
  await button(page, '保存').click()
  await expect(notice).toHaveCount(0)
  await expect(page.getByText('周六南门集合')).toBeVisible()

  server.db(chatGroups).find(group)!.notice = '改到北门'
  await leaveAndReturn(page)
  await expect(page.getByText('改到北门')).toBeVisible()
  await open()
  await expect(notice).toHaveValue('改到北门')
})

test('the settings of a group show what was changed there and left at once', async ({ openPhone, server }) => {
  const group = makeGroup(server)
  const page = await openPhone({ as: pumpkin.as, address: `/pages/message/GroupChatSettings?groupId=${group}` })
  for (const [label, path, typed] of [
    ['群聊名称', 'chatGroup/updateInfo', '周六漫展'],
    ['群聊公告', 'chatGroup/updateNotice', '南门集合'],
  ] as const) {
    const arrive = server.faults.hold({ path })
    await page.getByRole('button', { name: label }).click()
    await page.getByRole('textbox', { name: label }).fill(typed)
    await button(page, '保存').click()
    await page.goBack()
    if (label === '群聊公告') await button(page, '离开').click()
    await expect(page.getByRole('textbox', { name: label })).toHaveCount(0)
    arrive()
    await expect(page.getByText(typed)).toBeVisible()
  }
})

/** A bitmap: browsers tell a picture's kind by its content. */
function cameraPhoto(width: number, height: number) {
  const head = Buffer.alloc(54)
  head.write('BM')
  head.writeUInt32LE(head.length, 10)
  head.writeUInt32LE(40, 14)
  head.writeInt32LE(width, 18)
  head.writeInt32LE(height, 22)
  head.writeUInt16LE(1, 26)
  head.writeUInt16LE(24, 28)
  return Buffer.concat([head, Buffer.alloc(width * height * 3, 'sky')])
}

test('a photo travels in the size of a phone’s screen, and an iPhone’s can be a group’s picture', async ({
  openPhone,
  server,
}) => {
  const group = makeGroup(server)
  const page = await openPhone({ as: pumpkin.as, address: chatOf(group) })
  await connected(server, pumpkin.id)
  await button(page, '更多').click()
  const choosing = page.waitForEvent('filechooser')
  await button(page, '相册').click()
  await (await choosing).setFiles(fileOnDisk('IMG_1.JPG', cameraPhoto(1600, 1200)))
  await expect(bubbles(page).locator('.picture img')).toHaveAttribute('src', /\.jpg#w=1440&h=1080$/)
  expect(server.db(files).all().pop()!.bytes.length).toBeLessThan(300_000)

  await button(page, '聊天设置').click()
  const choosingAgain = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: /群聊头像/ }).click()
  await (await choosingAgain).setFiles(fileOnDisk('IMG_2.jpeg', cameraPhoto(1600, 1200)))
  await expect.poll(() => server.db(chatGroups).find(group)!.groupAvatarUrl).toMatch(/\.jpg$/)

  // Back takes a wrong choice back.
  server.faults.add({ path: 'file/upload', delay: 1500 })
  await choosePicture(page, /群聊头像/, 'wrong.png')
  await page.goBack()
  await says(page, '头像未修改')
})

test('a long history is drawn as far as it is read', async ({ openPhone, server }) => {
  const group = makeGroup(server)
  const start = Date.now() - 3_600_000
  const history = Array.from({ length: 400 }, (_, index) => ({
    localId: `l${index}`,
    messageId: `m${index}`,
    fromUserId: `${pumpkin.id}`,
    content: JSON.stringify({ type: 'text', content: `第${index + 1}条` }),
    timestamp: start + index * 1000,
  }))
  const page = await openPhone({
    as: che.as,
    address: chatOf(group),
    prepare: (context) =>
      writeStorage(context, server.url, { QVN_chat_messages: { [`group_${che.id}_${group}`]: history } }),
  })
  await expect(page.getByText('第400条', { exact: true })).toBeInViewport()
  expect(await bubbles(page).count()).toBeLessThan(100)
  await expect(async () => {
    await page.locator('.messages').evaluate((list) => list.scrollTo(0, -list.scrollHeight))
    await expect(page.getByText('第1条', { exact: true })).toBeInViewport({ timeout: 100 })
  }).toPass()
  await expect(page.getByText('上滑加载更多')).toHaveCount(0)
  await expect.poll(() => bubbles(page).count()).toBeLessThan(200)
  await page.locator('.messages').evaluate((list) => list.scrollTo(0, 0))
  await expect(page.getByText('第400条', { exact: true })).toBeInViewport()
})
