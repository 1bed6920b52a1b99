import type { Page } from '@playwright/test'
import type { RunningServer } from '../../server'
import { createGroup, sendGroupMessage, sendPrivateMessage } from '../../server/chat/rules'
import { notifyAbout } from '../../server/chat/notifyAbout'
import { notifyUser } from '../../server/chat/systemMessages'
import { people } from '../../server/world/people'
import { relations } from '../../server/world/relations'
import { bubbles, button, che, connected, pumpkin, topButton } from '../support/steps'
import type { Shell } from './shell'
import { expect, test } from './test'

const home = /#\/pages\/home\/index/
const chatWithChe = new RegExp(`#/pages/message/chat\\?userID=${che.id}$`)

const text = (content: string) => JSON.stringify({ type: 'text', content })
const personOf = (server: RunningServer, { id }: { id: number }) => server.db(people).find(id)!
const write = (server: RunningServer, content: string) =>
  sendPrivateMessage(server, personOf(server, che), pumpkin.id, text(content))

/** What the plugin tells of a tap. */
const tapOn = (notification: object) => ({ actionId: 'tap', notification })
const tap = (shell: Shell, event: object) => shell.tell('LocalNotifications', 'localNotificationActionPerformed', event)

/** Something happens while the app is in the background; the user taps the notification of it. */
async function tapWhenNotified(page: Page, shell: Shell, happen: () => unknown) {
  const posted = () => shell.of('LocalNotifications.schedule').flatMap(({ notifications }) => notifications)
  const before = posted().length
  await shell.show(page, false)
  await happen()
  await expect.poll(() => posted().length).toBe(before + 1)
  const event = tapOn(posted()[before])
  await shell.show(page, true)
  await tap(shell, event)
  return event
}

async function backHome(page: Page) {
  await topButton(page, '返回').click()
  await expect(page).toHaveURL(home)
}

test('a tap on a notification leads to its chat, which opens once and beneath no question', async ({
  startPhone,
  server,
}) => {
  server.db(relations).add({ type: 1, userId: che.id, operateUserId: pumpkin.id })
  const { page, shell, open } = await startPhone({ as: pumpkin.as })
  await connected(server, pumpkin.id)
  const event = await tapWhenNotified(page, shell, () => write(server, '在吗'))
  await tap(shell, event)
  await expect(page).toHaveURL(chatWithChe)
  await expect(bubbles(page)).toHaveText([/在吗$/])
  await expect(button(page, '已关注')).toBeVisible()

  await tapWhenNotified(page, shell, () => write(server, '到了吗'))
  await expect(bubbles(page)).toHaveText([/在吗$/, /到了吗$/])
  await backHome(page)

  await open('/pages/Setting/index')
  await topButton(page, '退出登录').click()
  const question = page.getByText('确定退出当前账号吗？')
  await expect(question).toBeVisible()
  await tapWhenNotified(page, shell, () => write(server, '人呢'))
  await expect(page).toHaveURL(chatWithChe)
  await expect(question).toBeHidden()
})

test('the chat that was open stays unread when a tap leads to another one', async ({ startPhone, server }) => {
  const { page, shell, open } = await startPhone({ as: pumpkin.as })
  await connected(server, pumpkin.id)
  await open(chatAddress)
  await expect(page.locator('.chat-topbar')).toContainText(che.name)
  await shell.show(page, false)
  write(server, '明天几点到？')
  await expect.poll(() => shell.tray.size).toBe(1)
  await tapWhenNotified(page, shell, () =>
    sendPrivateMessage(server, personOf(server, { id: 2 }), pumpkin.id, text('在吗')),
  )
  await expect(page.getByText('在吗')).toBeVisible()
  await open('/pages/message/index')
  await expect(page.locator('.tab-bar .badge:visible')).toHaveText('1')
})

test('each kind of notice leads to its own page', async ({ startPhone, server }) => {
  const group = createGroup(server, personOf(server, che), {
    groupName: '夜跑小队',
    groupAvatarUrl: '',
    notice: '',
    memberUserIds: [pumpkin.id],
  })
  const { page, shell } = await startPhone({ as: pumpkin.as })
  await connected(server, pumpkin.id)

  await tapWhenNotified(page, shell, () =>
    sendGroupMessage(server, personOf(server, che), { groupId: group.id, content: text('出发'), clientMsgId: 'g-1' }),
  )
  await expect(page.locator('.chat-topbar')).toContainText('夜跑小队')
  await expect(bubbles(page)).toHaveText([/出发$/])
  await backHome(page)

  await tapWhenNotified(page, shell, () =>
    notifyUser(server, pumpkin.id, 'system_notice', { messageOrigin: 0, title: 'A2', content: '您的订单已发货' }),
  )
  await expect(bubbles(page)).toContainText(['您的订单已发货'])
  await backHome(page)

  for (const [index, fromUserId] of [che.id, 2].entries()) {
    const follower = { messageOrigin: 5, content: '关注了你', fromUserId }
    await tapWhenNotified(page, shell, () => notifyUser(server, pumpkin.id, 'system_message_attention', follower))
    await expect(page.locator('.notice-row')).toHaveCount(index + 1)
  }
  await backHome(page)
  await expect(page.locator('.tab-bar .badge:visible')).toHaveCount(0)
})

for (const platform of ['android', 'ios'] as const) {
  test(`however much was written, each chat has one notification on ${platform}, and whoever opens the app has none`, async ({
    startPhone,
    server,
  }) => {
    const { page, shell } = await startPhone({ as: pumpkin.as, platform })
    await connected(server, pumpkin.id)
    await shell.show(page, false)
    const others = [che, { id: 2 }].map((one) => personOf(server, one))
    for (let count = 1; count <= 30; count++) {
      for (const one of others) sendPrivateMessage(server, one, pumpkin.id, text(`第${count}张`))
    }
    for (const news of ['已发货', '已发货', '已退款']) {
      notifyAbout(server, 'groupOrder', 1, { userId: pumpkin.id, side: 'member' }, `「夏日<徽章>」${news}`)
    }
    notifyAbout(server, 'groupOrder', 1, { userId: pumpkin.id, side: 'seller' }, '「春日徽章」有新订单')
    const shown = () => [...shell.tray.values()].map(({ title, body }) => `${title}: ${body}`).sort()
    const news = ['已发货', '已退款'].map((what) => `系统通知: 「夏日<徽章>」${what}`)
    const newest = [...others.map(({ name }) => `${name}: 第30张`), ...news]
    await expect.poll(shown).toEqual(newest.sort())

    await shell.show(page, true)
    await expect.poll(shown).toEqual([])
  })
}

test('what comes while the line is gone for a moment rings once it is back', async ({ startPhone, server }) => {
  const { shell } = await startPhone({ as: pumpkin.as })
  await connected(server, pumpkin.id)
  // The first catch-up is silent: whoever starts the app sees what is new.
  await expect.poll(() => server.requests.of('systemMessageRecord/getUnreadCount').length).toBe(4)
  server.cutSockets(pumpkin.id)
  notifyAbout(server, 'stall', 1, { userId: pumpkin.id, side: 'member' }, '轮到您的34号了')
  notifyAbout(server, 'stallOrder', 1, { userId: pumpkin.id, side: 'seller' }, '有新的订单')
  write(server, '在吗')
  await expect.poll(() => [...shell.tray.values()].map(({ body }) => body)).toEqual(['轮到您的34号了'])
})

test('a look at the app while the line is gone keeps nothing from ringing in a pocket later', async ({
  startPhone,
  server,
}) => {
  const { page, shell } = await startPhone({ as: pumpkin.as })
  await connected(server, pumpkin.id)
  await expect.poll(() => server.requests.of('systemMessageRecord/getUnreadCount').length).toBe(4)
  await shell.show(page, false)
  const goOn = server.faults.hold({ path: 'chatFriend/select' })
  server.cutSockets(pumpkin.id)
  write(server, '在吗')
  await shell.show(page, true)
  await expect.poll(() => server.requests.of('chatFriend/select').length).toBe(2)
  await shell.show(page, false)
  goOn()
  await expect.poll(() => [...shell.tray.values()].map(({ body }) => body)).toEqual(['在吗'])
})

test('a phone whose login has ended in a pocket connects again after a moment without a line', async ({
  startPhone,
  server,
}) => {
  const { page, shell } = await startPhone({ as: pumpkin.as })
  await connected(server, pumpkin.id)
  await shell.show(page, false)
  server.sessions.endAccess()
  // The line that has just come back is not a good one yet.
  server.faults.add({ path: 'user/refreshToken', status: 502 })
  server.cutSockets(pumpkin.id)
  write(server, '在吗')
  await expect.poll(() => [...shell.tray.values()].map(({ body }) => body)).toEqual(['在吗'])
})

test('what was read in the app lies in the tray no more', async ({ startPhone, server }) => {
  const { shell, open } = await startPhone({ as: pumpkin.as })
  await connected(server, pumpkin.id)
  write(server, '在吗')
  notifyAbout(server, 'groupOrder', 1, { userId: pumpkin.id, side: 'member' }, '已发货')
  await expect.poll(() => shell.tray.size).toBe(2)
  await open(chatAddress)
  await expect.poll(() => [...shell.tray.values()].map(({ body }) => body)).toEqual(['已发货'])
})

const postedFor = (id: number, userId: number, address: string) =>
  tapOn({ id, title: che.name, body: '在吗', extra: { address, userId: String(userId) } })
const chatAddress = `/pages/message/chat?userID=${che.id}`

test('a tap starts the app with the chat above the home tab, and only that once', async ({ startPhone }) => {
  const startedBy = postedFor(1, pumpkin.id, chatAddress)
  const first = await startPhone({ as: pumpkin.as, startedBy })
  await expect(first.page).toHaveURL(chatWithChe)
  await backHome(first.page)
  await expect(first.page.getByTestId('feed-card').first()).toBeVisible()
  await expect.poll(() => first.shell.files.paths().some((path) => path.endsWith('/tappedNotifications'))).toBe(true)
  await first.context.close()

  // Android brings back an app that it has ended with what once started it.
  const { page, shell } = await startPhone({ files: first.shell.files, startedBy })
  await tap(shell, postedFor(2, pumpkin.id, '/pages/message/FollowNotice'))
  await expect(page).toHaveURL(/FollowNotice/)
  await backHome(page)
})

test('nobody is led into the chats of another user, or to any other page', async ({ startPhone }) => {
  const { page, shell } = await startPhone({ as: pumpkin.as })
  await tap(shell, postedFor(1, che.id, '/pages/message/chat?userID=1'))
  await tap(shell, postedFor(2, pumpkin.id, '/pages/Wallet/index'))
  await tap(shell, tapOn({ id: 3 }))
  await tap(shell, postedFor(4, pumpkin.id, chatAddress))
  await expect(page).toHaveURL(chatWithChe)
  await backHome(page)

  const guest = await startPhone({ startedBy: postedFor(1, pumpkin.id, chatAddress) })
  await expect(guest.page.getByTestId('feed-card').first()).toBeVisible()
  await expect(guest.page).toHaveURL(home)
})
