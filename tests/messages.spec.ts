import { readdirSync, readFileSync } from 'node:fs'
import type { BrowserContext, Page } from '@playwright/test'
import type { RunningServer } from '../server'
import { addMember, createGroup, markPrivateRead, sendPrivateMessage } from '../server/chat/rules'
import { notifyAbout } from '../server/chat/notifyAbout'
import { notifyUser } from '../server/chat/systemMessages'
import { chatGroups, chatMessages } from '../server/chat/chats'
import { people } from '../server/world/people'
import { writeStorage } from './support/browser'
import {
  bubbles,
  button,
  che,
  compose,
  connected,
  endLoginAt,
  fillPassword,
  leaveAndReturn,
  me,
  pause,
  pumpkin,
  says,
  topButton,
} from './support/steps'
import { builtApp, expect, samplePassword, test } from './support/test'

const messageTab = '/pages/message/index'
const chatWith = (userID: number | string, more = '') => `/pages/message/chat?userID=${userID}${more}`

const row = (page: Page, name: string) =>
  page.locator('.swipe-row').filter({ has: page.getByText(name, { exact: true }) })
const badge = (page: Page) => page.locator('.tab-bar .badge').last()

async function say(page: Page, text: string) {
  await page.getByPlaceholder('说点什么吧...').fill(text)
  await page.getByPlaceholder('说点什么吧...').press('Enter')
}

/** Pulls a list down until it refreshes. */
async function pullDown(page: Page) {
  // Raw touches ask nobody whether the page takes them yet.
  await expect(page.locator('.arriving')).toHaveCount(0)
  const phone = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    phone.send('Input.dispatchTouchEvent', { type, touchPoints })
  for (let y = 250; y <= 650; y += 50) await touch(y === 250 ? 'touchStart' : 'touchMove', { x: 200, y })
  await touch('touchEnd')
}

const write = (server: RunningServer, from: number, to: number, content: string, type = 'text') =>
  sendPrivateMessage(server, server.db(people).find(from)!, to, JSON.stringify({ type, content }))

test('a word that the keyboard still underlines is sent with the others, and leaves the field with them', async ({
  openPhone,
}) => {
  const page = await openPhone({ as: che.as, address: chatWith(pumpkin.id) })
  const field = page.getByPlaceholder('说点什么吧...')
  await field.fill('明天10点 ')
  await compose(page, 'ok')
  await field.press('Enter')
  await expect(bubbles(page)).toHaveText([/明天10点 ok$/])
  await expect(field).toHaveValue('')
  await compose(page, '好')
  await field.press('Enter')
  await expect(bubbles(page)).toHaveText([/明天10点 ok$/, /^好$/])
})

test('a first message makes one row and one badge, which reading it clears', async ({ openPhone, server }) => {
  const sent: string[] = []
  const a = await openPhone({
    as: che.as,
    address: chatWith(pumpkin.id, `&name=${encodeURIComponent('官方客服')}&entrance=1`),
    prepare: async (context) =>
      void context.on('page', (page) =>
        page.on('websocket', (socket) => socket.on('framesent', ({ payload }) => sent.push(String(payload)))),
      ),
  })
  const b = await openPhone({ as: pumpkin.as })
  await connected(server, pumpkin.id)
  // A link may say what it likes.
  await expect(a.locator('.chat-topbar')).toHaveText(new RegExp(`^${pumpkin.name}`))
  await say(a, '   ')
  await say(a, ' 你好 ')
  await expect(bubbles(a)).toHaveText([/你好$/])
  expect(sent.filter((frame) => frame.includes('send_message'))).toEqual([expect.stringContaining('"entrance":1')])

  await expect(badge(b)).toHaveText('1')
  await b.locator('.tab-bar').last().getByText('消息').click()
  await expect(row(b, che.name)).toContainText('你好')
  await expect(row(b, che.name).locator('b')).toHaveText('1')
  await row(b, che.name).click()
  await expect(bubbles(b)).toHaveText([/你好$/])
  await expect.poll(() => server.requests.of('chatMessage/updateRead').length).toBeGreaterThan(0)
  await say(b, '你也好')
  await expect(bubbles(a)).toHaveText([/你好$/, /你也好$/])
  // A chat beneath another page is not being read.
  await button(b, '聊天设置').click()
  await say(a, '吃了吗')
  await expect(badge(b)).toHaveText('1')
  await topButton(b, '返回').click()
  await expect(badge(b)).toHaveCount(0)
  await expect(bubbles(b)).toHaveCount(3)
  await button(b, '返回').click()
  await expect(row(b, che.name)).toContainText('吃了吗')
  await expect(row(b, che.name).locator('b')).toHaveCount(0)
  await expect(b.locator('.tab-bar .badge:visible')).toHaveCount(0)
  // Or it would be unread on a second phone.
  await expect
    .poll(() => server.db(chatMessages).filter(({ isRead, toUserId }) => !isRead && toUserId === pumpkin.id))
    .toEqual([])
})

test('what was typed and not sent is there again in the same chat', async ({ openPhone }) => {
  const page = await openPhone({ as: che.as, address: messageTab })
  const typed = page.getByPlaceholder('说点什么吧...')
  const open = (address: string) => page.evaluate((hash) => void (location.hash = hash), address)
  await open(chatWith(pumpkin.id))
  await typed.fill('明天南门见')
  await button(page, '返回').click()
  await expect(typed).toHaveCount(0)
  await open(chatWith(2))
  await expect(typed).toHaveValue('')
  await button(page, '返回').click()
  await expect(typed).toHaveCount(0)
  await open(chatWith(pumpkin.id, '&entrance=1'))
  await expect(typed).toHaveValue('明天南门见')
})

test('what was typed in a chat as the login ended is there once, and not again after it was sent', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: che.as, address: chatWith(pumpkin.id) })
  const typed = page.getByPlaceholder('说点什么吧...')
  await typed.fill('明天南门见')
  endLoginAt(server, 'userOperate/attention')
  await button(page, '关注').click()
  await button(page, '确定').click()
  await fillPassword(page, che.as)
  await button(page, '立即登录').click()
  await expect(button(page, '立即登录')).toHaveCount(0)
  await expect(typed).toHaveValue('明天南门见')
  await typed.press('Enter')
  await expect(bubbles(page)).toHaveText([/明天南门见$/])
  await leaveAndReturn(page)
  await expect(typed).toHaveValue('')
})

test('somebody whose number a group has too opens a chat of their own', async ({ openPhone, server }) => {
  server.db(chatGroups).add({ id: che.id, groupName: '夜跑小队', groupAvatarUrl: '', notice: '', valid: 1 })
  addMember(server, che.id, pumpkin.id)
  const page = await openPhone({ as: pumpkin.as, address: messageTab })
  await connected(server, pumpkin.id)
  await expect(row(page, '夜跑小队')).toBeVisible()
  write(server, che.id, pumpkin.id, '在吗')
  await expect(row(page, che.name)).toContainText('在吗')
  await expect(row(page, '夜跑小队')).toContainText('暂无消息')
  await row(page, che.name).click()
  await expect(bubbles(page)).toHaveText([/在吗$/])
})

test('a text that could not even be stored stays in its field', async ({ openPhone, expectedErrors }) => {
  expectedErrors.push(/socket 加载失败|ERR_FAILED/)
  const connecting = readdirSync(`${builtApp}/assets`).filter(
    (file) => file.endsWith('.js') && readFileSync(`${builtApp}/assets/${file}`, 'utf8').includes('.EIO='),
  )
  const page = await openPhone({
    as: che.as,
    address: chatWith(pumpkin.id),
    prepare: (context) => Promise.all(connecting.map((file) => context.route(`**/${file}`, (route) => route.abort()))),
  })
  await expect(async () => {
    await say(page, '在吗')
    await expect(page.getByText('发送消息所需参数不完整')).toBeVisible({ timeout: 500 })
  }).toPass()
  await expect(page.getByPlaceholder('说点什么吧...')).toHaveValue('在吗')
})

test('an impatient second tap on the send key below the emoji opens nothing', async ({ openPhone, server }) => {
  const page = await openPhone({ as: che.as, address: chatWith(pumpkin.id) })
  await connected(server, che.id)
  await button(page, '表情').click()
  await button(page, '😀').click()
  await button(page, '发送').dblclick()
  await expect(bubbles(page)).toHaveCount(1)
  await expect(button(page, '相册')).toHaveCount(0)
  await button(page, '更多').click({ delay: 500 })
  await expect(button(page, '相册')).toBeVisible()
})

test('a message whose answer comes late ends as sent, once on each phone', async ({ openPhone, server }) => {
  const a = await openPhone({
    as: che.as,
    address: chatWith(pumpkin.id),
    prepare: (context: BrowserContext) => context.clock.install(),
  })
  const b = await openPhone({ as: pumpkin.as, address: chatWith(che.id) })
  await connected(server, che.id)
  await connected(server, pumpkin.id)
  server.faults.add({ path: 'send_message', delay: 2500 })
  server.faults.add({ path: 'new_message', delay: 2500 })
  await say(a, '在吗')
  await expect(a.getByText('发送中...')).toBeVisible()
  await a.clock.fastForward(10_000)
  await expect(a.getByText('消息发送超时')).toBeVisible()
  await expect(a.getByText('发送失败')).toBeVisible()
  await expect(a.getByText('发送失败')).toHaveCount(0)
  await expect(bubbles(a)).toHaveCount(1)
  await expect(bubbles(b)).toHaveCount(1)
})

test('older messages come in above without moving what is being read', async ({ openPhone, server }) => {
  const start = Date.now() - 3_600_000
  const history = Array.from({ length: 45 }, (_, index) => ({
    localId: `l${index}`,
    messageId: `m${index}`,
    fromUserId: String(index % 3 ? pumpkin.id : che.id),
    toUserId: String(index % 3 ? che.id : pumpkin.id),
    content: JSON.stringify({ type: 'text', content: `第${index + 1}条` }),
    timestamp: start + index * 1000,
    isRead: true,
  }))
  const page = await openPhone({
    as: che.as,
    address: chatWith(pumpkin.id),
    prepare: (context) => writeStorage(context, server.url, { QVN_chat_messages: { private_11_14: history } }),
  })
  await expect(bubbles(page)).toHaveCount(20)
  await expect(page.getByText('第45条', { exact: true })).toBeInViewport()

  const list = page.locator('.messages')
  const read = page.getByText('第28条', { exact: true })
  await list.evaluate((element) => element.scrollTo(0, -(element.scrollHeight - element.clientHeight - 100)))
  await expect(read).toBeInViewport()
  await expect(bubbles(page)).toHaveCount(20)
  const before = (await read.boundingBox())!.y
  await list.evaluate((element) => element.scrollTo(0, -element.scrollHeight))
  await expect(bubbles(page)).toHaveCount(40)
  expect(Math.abs((await read.boundingBox())!.y - before - 100)).toBeLessThan(2)
  await list.evaluate((element) => element.scrollTo(0, -element.scrollHeight))
  await expect(bubbles(page)).toHaveCount(45)
  await expect(page.getByText('上滑加载更多')).toHaveCount(0)

  // Pressed long, a message offers to be deleted, on this phone only.
  await page.getByText('第6条', { exact: true }).click({ button: 'right' })
  await page.getByRole('menuitem', { name: '删除' }).click()
  await button(page, '确定').click()
  await expect(page.getByText('第6条', { exact: true })).toHaveCount(0)
  // Whoever was among the old ones finds them again.
  await say(page, '我在')
  await expect(page.getByText('我在', { exact: true })).toBeInViewport()
  await expect(bubbles(page)).toHaveCount(45)
  await say(page, '你呢')
  await expect(bubbles(page)).toHaveCount(20)
})

test('a talk that nobody has begun yet has its settings', async ({ openPhone, server }) => {
  const page = await openPhone({ as: che.as, address: chatWith(pumpkin.id) })
  await button(page, '聊天设置').click()
  await expect(page.getByText('清空聊天记录')).toBeVisible()
  await expect(page.getByRole('switch')).toHaveCount(0)
  await expect(page.locator('.toast')).toHaveCount(0)

  write(server, pumpkin.id, che.id, '在吗')
  server.faults.add({ path: 'chatFriend/getOne', success: false, message: '人太多了，稍后再试' })
  await page.reload()
  await page.getByText('加载失败，点击重试').click()
  await expect(page.getByRole('switch')).toHaveCount(2)
})

test('a chat that was opened on a broken line learns whom it is with, and that they were followed on their profile', async ({
  openPhone,
  server,
}) => {
  server.faults.add({ path: 'chatFriend/getOne', drop: true })
  const page = await openPhone({ as: che.as, address: chatWith(pumpkin.id) })
  await expect(page.locator('.chat-topbar')).toContainText('聊天对象')
  await expect(page.locator('.chat-topbar')).toContainText(pumpkin.name)
  await page.locator('.chat-topbar .who').click()
  await topButton(page, '关注').click()
  await says(page, '关注成功')
  await page.goBack()
  await expect(page.locator('.chat-topbar')).toContainText('已关注')
})

test('a chat that was read on another phone says where its messages are', async ({ openPhone, server }) => {
  write(server, che.id, pumpkin.id, '老地方见')
  markPrivateRead(server, server.db(people).find(pumpkin.id)!, che.id)
  const page = await openPhone({ as: pumpkin.as, address: messageTab })
  await connected(server, pumpkin.id)
  await expect(row(page, che.name)).toContainText('老地方见')
  // The head waits for no answer.
  server.faults.add({ path: 'chatFriend/getOne', delay: 20_000 })
  await row(page, che.name).click()
  await expect(page.getByText('之前的消息保存在您当时使用的设备上')).toBeVisible()
  await expect(page.locator('.chat-topbar')).toContainText(che.name)
  write(server, che.id, pumpkin.id, '到了吗')
  await expect(bubbles(page)).toHaveText([/到了吗$/])
  await expect(page.getByText('之前的消息保存在您当时使用的设备上')).toHaveCount(0)
  // Nor is it said of what was deleted here.
  await bubbles(page).getByText('到了吗').click({ button: 'right' })
  await page.getByRole('menuitem', { name: '删除' }).click()
  await button(page, '确定').click()
  await expect(bubbles(page)).toHaveCount(0)
  await expect(page.getByText('之前的消息保存在您当时使用的设备上')).toHaveCount(0)
})

test('what is written while a conversation is being deleted stays, and so does its row', async ({
  openPhone,
  server,
}) => {
  write(server, che.id, pumpkin.id, '在吗')
  const page = await openPhone({ as: pumpkin.as, address: messageTab })
  await connected(server, pumpkin.id)
  await expect(badge(page)).toHaveText('1')
  const letGo = server.faults.hold({ path: 'chatFriend/updateHidden' })
  await row(page, che.name).hover()
  await page.mouse.down()
  await page.mouse.move(60, (await row(page, che.name).boundingBox())!.y + 30, { steps: 5 })
  await page.mouse.up()
  await button(page, '删除').click()
  write(server, che.id, pumpkin.id, '我到了')
  await expect(badge(page)).toHaveText('2')
  await button(page, '确定').click()
  write(server, che.id, pumpkin.id, '我在南门')
  await expect(badge(page)).toHaveText('3')
  letGo()
  await says(page, '已删除')
  await expect(badge(page)).toHaveText('2')
  await page.reload()
  await row(page, che.name).click()
  await expect(bubbles(page)).toHaveText([/我到了$/, /我在南门$/])
})

test('a deleted conversation takes its unread messages along and returns with the next one', async ({
  openPhone,
  server,
}) => {
  for (const text of ['在吗', '在吗在吗', '在不在']) write(server, che.id, pumpkin.id, text)
  const b = await openPhone({ as: pumpkin.as, address: messageTab })
  await expect(badge(b)).toHaveText('3')
  await expect(row(b, che.name)).toContainText('在不在')
  const second = await openPhone({ as: pumpkin.as, address: messageTab })
  await expect(row(second, che.name).locator('b')).toHaveText('3')

  const box = (await row(b, che.name).boundingBox())!
  await b.mouse.move(box.x + 300, box.y + 30)
  await b.mouse.down()
  // As when the list is pulled down, which never goes quite straight.
  await b.mouse.move(box.x + 200, box.y + 180, { steps: 5 })
  await b.mouse.up()
  await expect(button(b, '删除')).toBeHidden()

  await b.mouse.move(box.x + 300, box.y + 30)
  await b.mouse.down()
  await b.mouse.move(box.x + 200, box.y + 34, { steps: 5 })
  await b.mouse.up()
  await button(b, '删除').click()
  await button(b, '确定').click()
  await expect(b.getByText('已删除')).toBeVisible()
  await expect(row(b, che.name)).toHaveCount(0)
  await expect(badge(b)).toHaveCount(0)
  await second.reload()
  await expect(second.getByText('还没有消息')).toBeVisible()
  await expect(badge(second)).toHaveCount(0)
  await second.close()

  const pulls = () =>
    server.requests.of('systemMessageRecord/getUnreadCount').filter((one) => one.userId === pumpkin.id).length
  const before = pulls()
  server.cutSockets(pumpkin.id)
  await expect.poll(pulls, { timeout: 10_000 }).toBeGreaterThan(before)
  await b.reload()
  await expect(b.getByText('还没有消息')).toBeVisible()

  // Written while the line is down, so that only the catch-up tells of it.
  server.cutSockets(pumpkin.id)
  write(server, che.id, pumpkin.id, '好吧，晚安')
  await expect(row(b, che.name)).toContainText('好吧，晚安')
  await expect(row(b, che.name).locator('b')).toHaveText('1')
})

test('system messages lead to their record and run nothing', async ({ openPhone, server }) => {
  const page = await openPhone({ as: che.as, address: messageTab })
  await connected(server, che.id)
  const notices = [
    { messageOrigin: 0, title: 'A2', content: '您的订单已发货', extraData: { id: 88 } },
    { messageOrigin: 2, title: 'C8', content: '您已入社', extraData: { id: 5 } },
    { messageOrigin: 3, title: 'D8', content: '<p>中奖了<img src="/static/logo.png" onload="window.broken=1"></p>' },
  ]
  for (const notice of notices) notifyUser(server, che.id, 'system_message', notice)
  await expect(row(page, '系统消息').locator('b')).toHaveText('3')
  await expect(badge(page)).toHaveText('3')
  await row(page, '系统消息').click()
  await expect(bubbles(page)).toHaveCount(3)
  await expect(bubbles(page).first()).toContainText('【拼团】 您的订单已发货')
  await expect(page.getByPlaceholder('说点什么吧...')).toHaveCount(0)
  await expect(bubbles(page).last().getByRole('img').last()).toBeVisible()
  expect(await page.evaluate(() => 'broken' in window)).toBe(false)
  await expect.poll(() => server.requests.of('systemMessageRecord/markAsRead').length).toBe(1)

  await expect(button(page, '点击查看')).toHaveCount(1)
  await button(page, '点击查看').click()
  await expect(page).toHaveURL(/OrderDetails\/index\?userRole=2&id=88$/)
})

test('a muted peer writes in grey; markup stays a text, also from somebody who poses as the app', async ({
  openPhone,
  server,
}) => {
  write(server, che.id, pumpkin.id, '<b>粗</b><img src=x onerror=alert(1)>', 'system')
  const b = await openPhone({ as: pumpkin.as, address: chatWith(che.id) })
  await expect(b.getByText('<b>粗</b>')).toBeVisible()
  await button(b, '聊天设置').click()
  await b.getByRole('switch', { name: '消息免打扰' }).check()
  await expect.poll(() => server.requests.of('chatFriend/updateNoDisturb').length).toBe(1)

  await b.getByText('清空聊天记录').click()
  await button(b, '确定').click()
  await expect(b.getByText('已清除聊天记录')).toBeVisible()
  await b.goBack()
  await expect(bubbles(b)).toHaveCount(0)

  await b.goto(`/#${messageTab}`)
  await b.reload()
  await expect(row(b, che.name)).toContainText('暂无消息')
  await connected(server, pumpkin.id)
  write(server, che.id, pumpkin.id, '睡了吗')
  await expect(row(b, che.name).locator('b')).toHaveClass(/muted/)
  await expect(badge(b)).toHaveText('1')
})

test('who is muted is silent at once; whoever is not can be answered from the notification', async ({
  openPhone,
  server,
}) => {
  write(server, che.id, pumpkin.id, '在吗')
  const page = await openPhone({
    as: pumpkin.as,
    address: `/pages/message/ChatSettings?userID=${che.id}`,
    prepare: (context) =>
      context.addInitScript(() => {
        const shown: Notification[] = []
        class Notification {
          static permission = 'granted'
          readonly text: string
          close() {
            shown.splice(shown.indexOf(this), 1)
          }
          constructor(title: string, { body }: { body: string }) {
            this.text = `${title}: ${body}`
            shown.push(this)
          }
        }
        Object.assign(window, { Notification, shown })
      }),
  })
  const shown = await page.evaluateHandle(
    () => (window as unknown as { shown: (Notification & { text: string })[] }).shown,
  )
  const texts = () => shown.evaluate((all) => all.map(({ text }) => text))
  await connected(server, pumpkin.id)
  for (const text of ['在吗在吗', '人呢']) write(server, che.id, pumpkin.id, text)
  await expect.poll(texts).toEqual([`${che.name}: 人呢`])
  const muted = page.waitForResponse(/updateNoDisturb/)
  await page.getByRole('switch', { name: '消息免打扰' }).check()
  await (await muted).finished()
  write(server, che.id, pumpkin.id, '在不在')
  write(server, 2, pumpkin.id, '吃了吗')
  await expect.poll(texts).toEqual([`${che.name}: 人呢`, '青柠汽水: 吃了吗'])
  await shown.evaluate((all) => all[1]!.onclick!(new MouseEvent('click')))
  await expect(page).toHaveURL(/message\/chat\?userID=2$/)
  await leaveAndReturn(page)
  await expect.poll(texts).toEqual([])
})

test('a chat that is still being pinned shows so when its settings open again', async ({ openPhone, server }) => {
  const page = await openPhone({ as: me })
  const pin = page.getByRole('switch', { name: '置顶聊天' })
  const open = () => page.goto('/#/pages/message/ChatSettings?userID=3')
  await expect(page).toHaveURL(/home/)
  await open()
  await expect(pin).not.toBeChecked()
  const goOn = server.faults.hold({ path: 'chatFriend/top' })
  const asked = page.waitForRequest(/chatFriend\/top/)
  await pin.check()
  await asked
  await page.goBack()
  await expect(pin).toHaveCount(0)
  await open()
  // Time for an answer that would be too early.
  await pause(page)
  goOn()
  await expect(pin).toBeChecked()
})

test('a picture survives a line that breaks before the answer', async ({ openPhone, server }) => {
  const a = await openPhone({ as: che.as, address: chatWith(pumpkin.id) })
  await connected(server, che.id)
  server.faults.add({ path: 'send_message', drop: 'answer' })
  await button(a, '更多').click()
  const choosing = a.waitForEvent('filechooser')
  await button(a, '相册').click()
  await (await choosing).setFiles('public/static/images/logo/102x102.png')
  const picture = bubbles(a).getByRole('button', { name: '查看图片' }).locator('img')
  await expect(picture).toHaveAttribute('src', /#w=102&h=102$/)
  server.cutSockets(che.id)
  await expect(a.getByText('上传中')).toHaveCount(0)
  await expect(bubbles(a)).toHaveCount(1)
  await expect(a.getByText(/发送(中|失败)/)).toHaveCount(0)
  await say(a, '看到了吗')
  await expect(bubbles(a)).toHaveCount(2)
})

test('a picture that is still on its way up is sent beneath another page, and not once its chat is closed', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: che.as, address: messageTab })
  await connected(server, che.id)
  const pictures = () => server.db(chatMessages).filter(({ fromUserId }) => fromUserId === che.id)
  const upload = async () => {
    let answer!: (value?: unknown) => void
    server.faults.add({ path: 'file/upload', until: new Promise((resolve) => (answer = resolve)) })
    await button(page, '更多').click()
    const choosing = page.waitForEvent('filechooser')
    await button(page, '相册').click()
    const uploading = page.waitForRequest(/file\/upload/)
    await (await choosing).setFiles('public/static/images/logo/102x102.png')
    await uploading
    return answer
  }
  await page.evaluate((address) => void (location.hash = address), chatWith(pumpkin.id))
  let answer = await upload()
  await page.evaluate(() => void (location.hash = '/pages/Setting/index'))
  await expect(page.getByText('账号与安全')).toBeVisible()
  await leaveAndReturn(page)
  answer()
  await expect.poll(() => pictures().length).toBe(1)

  await page.goBack()
  await expect(bubbles(page)).toHaveCount(1)
  answer = await upload()
  await page.goBack()
  await says(page, '图片未发送')
  const answered = page.waitForResponse(/file\/upload/)
  answer()
  await answered
  await page.evaluate((address) => void (location.hash = address), chatWith(pumpkin.id))
  await expect(bubbles(page)).toHaveCount(1)
  expect(pictures()).toHaveLength(1)
})

test('after a night the phone renews its login by itself: for messages, which come at once, and for a picture', async ({
  openPhone,
  server,
  expectedErrors,
}) => {
  expectedErrors.push(/401|WebSocket/)
  const page = await openPhone({ as: che.as, address: chatWith(pumpkin.id) })
  await connected(server, che.id)
  server.sessions.endAccess()
  // On its slow way to the server the connection carries the old token, which the first call renews meanwhile.
  await page.routeWebSocket(/socket\.io/, async (connection) => {
    await expect.poll(() => server.requests.of('user/refreshToken').length).toBeGreaterThan(0)
    connection.connectToServer()
  })
  await page.reload()
  write(server, pumpkin.id, che.id, '早')
  await expect(bubbles(page)).toHaveText([/早$/])

  server.sessions.endAccess()
  await button(page, '更多').click()
  const choosing = page.waitForEvent('filechooser')
  await button(page, '相册').click()
  await (await choosing).setFiles('public/static/images/logo/102x102.png')
  await expect(bubbles(page).getByRole('button', { name: '查看图片' })).toBeVisible()
  await expect(page.getByText(/上传中|发送(中|失败)/)).toHaveCount(0)
  await expect(page.getByRole('alertdialog')).toHaveCount(0)
})

test('what is no picture is not sent; a picture that is gone says so', async ({
  openPhone,
  server,
  expectedErrors,
}) => {
  expectedErrors.push(/404/)
  const page = await openPhone({ as: che.as, address: chatWith(pumpkin.id) })
  await connected(server, che.id)
  await button(page, '更多').click()
  const choosing = page.waitForEvent('filechooser')
  await button(page, '相册').click()
  await (await choosing).setFiles({ name: 'fake.png', mimeType: 'image/png', buffer: Buffer.from('hello') })
  await says(page, '图片发送失败')
  await expect(bubbles(page)).toHaveCount(0)

  write(server, pumpkin.id, che.id, `${server.url}/static/gone.png`, 'image')
  await expect(bubbles(page)).toContainText('图片加载失败')
})

test('who signs in next sees nothing of the former user’s chats, and writes in their own name', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: '13800138000', address: messageTab })
  await expect(row(page, '漫展小队')).toBeVisible()
  await page.goto('/#/pages/login/MobileLogin')
  await page.getByRole('tab', { name: '密码登录' }).click()
  await page.getByPlaceholder('请输入手机号').fill(pumpkin.as)
  await page.getByPlaceholder('请输入密码').fill(samplePassword)
  const known = page.waitForResponse(/getUserInfo/)
  await button(page, '立即登录').click()
  await known
  await page.locator('.tab-bar').getByText('消息').filter({ visible: true }).click()
  await expect(page.getByText('还没有消息')).toBeVisible()
  await expect(page.getByRole('button', { name: '赞和收藏' }).locator('b')).toHaveCount(0)

  await page.goto(`/#${chatWith(che.id)}`)
  await say(page, '我是新来的')
  const writers = () =>
    server
      .db(chatMessages)
      .filter(({ content }) => content.includes('我是新来的'))
      .map(({ fromUserId }) => fromUserId)
  await expect.poll(writers).toEqual([pumpkin.id])
  write(server, che.id, 1, '小满，在吗')
  write(server, che.id, pumpkin.id, '欢迎')
  await expect(bubbles(page)).toHaveText([/我是新来的$/, /欢迎$/])
})

test('likes are told once, and the list of them ends; they count as read once it has come', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: '13800138000', address: messageTab })
  const likes = page.getByRole('button', { name: '赞和收藏' })
  await expect(likes.locator('b')).toHaveText('3')
  server.faults.add({ path: 'systemMessageRecord/select', success: false, message: '人太多了，稍后再试' })
  await likes.click()
  await expect(button(page, '重新加载')).toBeVisible()
  expect(server.requests.of('systemMessageRecord/markAsRead')).toEqual([])
  await button(page, '重新加载').click()
  await expect(page.locator('.notice-row')).toHaveCount(3)
  await expect.poll(() => server.requests.of('systemMessageRecord/markAsRead')).toHaveLength(1)
  await expect(page.getByText('没有更多了')).toBeVisible()
  expect(
    server.requests.of('systemMessageRecord/select').filter(({ body }) => JSON.stringify(body).includes('[4]')),
  ).toHaveLength(2)
  await button(page, '返回').click()
  await expect(likes).toBeVisible()
  await expect(likes.locator('b')).toHaveCount(0)
})

test('who is blocked by way of their notice is gone from all of them, and from their numbers', async ({
  openPhone,
  server,
}) => {
  const lime = { fromUserId: 2, fromUserName: '青柠汽水' }
  notifyUser(server, 1, 'system_message_attention', { messageOrigin: 5, content: '关注了你', ...lime })
  const page = await openPhone({ as: '13800138000', address: messageTab })
  const likes = page.getByRole('button', { name: '赞和收藏' })
  await expect(likes.locator('b')).toHaveText('3')
  await page.getByRole('button', { name: '新增关注' }).click()
  await expect(page.locator('.notice-row')).toHaveCount(3)
  await page.locator('.notice-row', { hasText: lime.fromUserName }).click()
  for (const step of ['更多', '拉黑', '确定']) await topButton(page, step).click()
  await says(page, '操作成功')
  await page.goBack()
  await expect(page.locator('.notice-row')).toHaveCount(2)
  await page.goBack()
  await expect(likes.locator('b')).toHaveText('2')
})

test('what was read on one phone counts on the other only until its next connection', async ({ openPhone, server }) => {
  const follow = (fromUserId: number) =>
    notifyUser(server, pumpkin.id, 'system_message_attention', { messageOrigin: 5, content: '关注了你', fromUserId })
  const sendOrder = (goods: string) =>
    notifyAbout(server, 'groupOrder', 1, { userId: pumpkin.id, side: 'member' }, `「${goods}」已发货`)
  const phone = { as: pumpkin.as, address: messageTab }
  const other = await openPhone(phone)
  await connected(server, pumpkin.id)
  follow(che.id)
  sendOrder('夏日徽章')
  write(server, che.id, pumpkin.id, '在吗')
  await expect(badge(other)).toHaveText('3')

  const page = await openPhone(phone)
  await expect(badge(page)).toHaveText('3')
  await page.getByRole('button', { name: '新增关注' }).click()
  await expect(page.locator('.notice-row')).toHaveCount(1)
  follow(2)
  await expect(badge(other)).toHaveText('4')
  await pullDown(page)
  await expect(page.locator('.notice-row')).toHaveCount(2)
  for (const name of ['系统消息', che.name]) {
    await topButton(page, '返回').click()
    await row(page, name).click()
    await expect(bubbles(page)).toHaveCount(1)
  }
  await topButton(page, '返回').click()
  await expect(badge(page)).toHaveCount(0)
  await expect(badge(other)).toHaveText('4')

  // What comes while the line is down stays new.
  server.cutSockets(pumpkin.id)
  sendOrder('春日徽章')
  await expect(badge(other)).toHaveText('1')
  await expect(row(other, '系统消息').locator('b')).toHaveText('1')
})

test('a new group joins the list, and a refresh that fails takes nothing away', async ({ openPhone, server }) => {
  const page = await openPhone({ as: '13800138000', address: messageTab })
  await connected(server, 1)
  const rows = page.locator('.swipe-row')
  await expect(rows).toHaveCount(18)
  const group = { groupName: '夜跑小队', groupAvatarUrl: '', notice: '', memberUserIds: [1, che.id] }
  createGroup(server, server.db(people).find(pumpkin.id)!, group)
  await expect(row(page, '夜跑小队')).toBeVisible()
  await expect(rows).toHaveCount(19)

  server.faults.add({ path: 'chatFriend/select', success: false, message: '人太多了，稍后再试' })
  await page.locator('.tab-bar').getByText('消息').click()
  await expect(page.getByText('刷新中...')).toBeVisible()
  await expect(page.getByText('刷新中...')).toHaveCount(0)
  await expect(rows).toHaveCount(19)
})

test('conversations stay while a pull and the catch-up after a lost line overlap', async ({ openPhone, server }) => {
  const page = await openPhone({ as: '13800138000', address: messageTab })
  await connected(server, 1)
  await expect(page.locator('.swipe-row')).toHaveCount(18)
  const asked = server.requests.of('chatFriend/select').length
  // The pull, what the catch-up asks itself, and the look at the list behind it.
  for (const delay of [3000, 1, 3000]) server.faults.add({ path: 'chatFriend/select', delay })
  await page.locator('.tab-bar').getByText('消息').click()
  await expect.poll(() => server.requests.of('chatFriend/select').length).toBe(asked + 1)
  server.cutSockets()
  const fewest = await page.evaluate(async () => {
    let count = Infinity
    for (let time = 0; time < 5000; time += 50) {
      count = Math.min(count, document.querySelectorAll('.swipe-row').length)
      await new Promise((resolve) => setTimeout(resolve, 50))
    }
    return count
  })
  expect(server.requests.of('chatFriend/select')).toHaveLength(asked + 3)
  expect(fewest).toBe(18)
})

test('of two quick taps on a switch the last one holds', async ({ openPhone, server }) => {
  const page = await openPhone({ as: '13800138000', address: `/pages/message/GroupChatSettings?groupId=1` })
  const answers: unknown[] = []
  page.on('response', (answer) => answer.url().includes('updateNoDisturb') && answers.push(answer))
  server.faults.add({ path: 'chatFriend/updateNoDisturb', delay: 1000 })
  const mute = page.getByRole('switch', { name: '消息免打扰设置' })
  const before = await mute.isChecked()
  await mute.click()
  await mute.click()
  await expect.poll(() => answers.length).toBe(2)
  await page.reload()
  await expect(mute).toBeChecked({ checked: before })
})
