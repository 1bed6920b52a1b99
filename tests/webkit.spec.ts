import { sendPrivateMessage } from '../server/chat/rules'
import { groupGoods } from '../server/groupBuy/goods'
import { groupBuys } from '../server/groupBuy/groupBuys'
import { call } from '../server/testing'
import { stallNamed } from '../server/stall/stalls'
import { ticketsOf } from '../server/stall/tickets'
import { people } from '../server/world/people'
import { pages } from '../src/pages'
import { queueState, shelf } from '../src/utils/codes'
import { besideTheApp, fetchSession, putEntries, samplePassword } from './support/browser'
import { che, connected, me } from './support/steps'
import { expect } from './support/test'
import { hasWebKit, test } from './support/webkit'

test.skip(!hasWebKit, 'WebKit is not installed: see scripts/ensureBrowsers.mjs')
const enterKey = '\uE007'
const button = (name: string) => `//button[normalize-space()="${name}" or @aria-label="${name}"]`
/** WebKit scrolls by whole pixels. */
const near = (place: number) => expect.closeTo(place, -1)
test.setTimeout(90_000)

declare global {
  interface Window {
    complaints: string[]
    drawn: string[]
  }
}

/** Runs in the browser. */
function collectComplaints() {
  window.complaints = []
  addEventListener('error', ({ message }) => window.complaints.push(message))
  addEventListener('unhandledrejection', ({ reason }) => window.complaints.push(`rejected: ${reason}`))
  console.error = (...said) => window.complaints.push(said.join(' '))
}

/** Runs in the browser. */
async function visit(address: string) {
  const wait = (time: number) => new Promise((resolve) => setTimeout(resolve, time))
  location.hash = address
  await wait(50)
  const isThere = () => document.querySelector('.page-host:not([inert]) > *:not(.waiting)')
  for (let time = 0; time < 5000 && !isThere(); time += 50) await wait(50)
  await wait(250)
  const said = window.complaints.splice(0)
  const tooWide = document.documentElement.scrollWidth > innerWidth ? ['wider than the screen'] : []
  return [...(isThere() ? [] : ['nothing to see']), ...tooWide, ...said]
}

const paths = [...pages.keys()]
const quarter = Math.ceil(paths.length / 4)

for (const start of [0, 1, 2, 3]) {
  test(`pages open in WebKit, ${start + 1} of 4`, async ({ phone, server }) => {
    await phone.open(besideTheApp(server.url))
    await phone.run(putEntries, await fetchSession(server.url, me))
    const problems: Record<string, string[]> = {}
    for (const [index, path] of paths.slice(start * quarter, (start + 1) * quarter).entries()) {
      if (index % 15 === 0) {
        await phone.open(`${server.url}/?${index}#/pages/home/index`)
        await phone.run(collectComplaints)
      }
      const said = await phone.run(visit, `${path}?id=1&userId=2&groupId=1&stallId=1&articleId=1&type=1&friendId=2`)
      if (said.length) problems[path] = said
    }
    expect(problems).toEqual({})
  })
}

test('in WebKit, too, pictures come that the network had lost', async ({ phone, server }) => {
  server.faults.add({ path: '/app/pictures', status: 500, times: Infinity })
  await phone.open(`${server.url}/#/pages/home/index`)
  await phone.see('推荐')
  const widths = () =>
    phone.run(() =>
      [...document.querySelectorAll<HTMLImageElement>('.content-car .picture img')].map((image) => image.naturalWidth),
    )
  await expect.poll(async () => (await widths()).length).toBeGreaterThan(3)
  expect(Math.max(...(await widths()))).toBe(0)
  server.faults.clear()
  await expect.poll(async () => Math.min(...(await widths()))).toBeGreaterThan(0)
})

test('in WebKit, too, what is read stays in its place when a refresh ends above it', async ({ phone, server }) => {
  await phone.open(besideTheApp(server.url))
  await phone.run(putEntries, await fetchSession(server.url, me))
  await phone.open(`${server.url}/#/pages/home/index`)
  await phone.see('推荐')
  await expect.poll(() => phone.run(() => document.querySelectorAll('.content-car').length)).toBeGreaterThan(9)
  const answer = server.faults.hold({ path: 'article/selectArticleByLike' })
  await phone.tap(button('主页'))
  const height = () => phone.run(() => document.querySelector('.scrolling-feed .pulled-space')!.clientHeight)
  await expect.poll(height).toBe(70)
  await phone.run(() => document.querySelector('.scrolling-feed')!.scrollTo(0, 500))
  const place = () => phone.run(() => document.querySelectorAll('.content-car')[2]!.getBoundingClientRect().top)
  const before = near(await place())
  answer()
  await expect.poll(() => phone.run(() => document.querySelectorAll('.pull-indicator').length)).toBe(0)
  await phone.run(() =>
    Promise.all(
      document
        .querySelector('.pulled-space')!
        .getAnimations()
        .map((one) => one.finished),
    ),
  )
  expect(await place()).toEqual(before)
})

test('in WebKit a poster keeps the accents of its words', async ({ phone, server }) => {
  const title = '(๑•̀ㅂ•́)و✧'
  server.db(groupBuys).find(1)!.title = title
  await phone.open(besideTheApp(server.url))
  await phone.run(putEntries, await fetchSession(server.url, me))
  await phone.open(`${server.url}/#/pages/GroupOrderdetails/index?groupId=1`)
  await phone.tap(button('分享'))
  await phone.run(() => {
    window.drawn = []
    const { prototype } = CanvasRenderingContext2D
    const draw = prototype.fillText
    prototype.fillText = function (text, ...place) {
      window.drawn.push(text)
      draw.call(this, text, ...place)
    }
  })
  await phone.tap(button('下载图片'))
  await expect.poll(() => phone.run(() => window.drawn)).toContain(title)
})

test('in WebKit one signs in, picks a date, writes a post and chats', async ({ phone, server }) => {
  const field = (placeholder: string) => `//*[@placeholder="${placeholder}"]`

  await phone.open(`${server.url}/#/pages/login/MobileLogin`)
  await phone.tap('//*[@role="tab"][normalize-space()="密码登录"]')
  await phone.type(field('请输入手机号'), me)
  await phone.type(field('请输入密码'), samplePassword)
  await phone.tap(button('立即登录'))
  await phone.see('推荐')

  const goTo = (address: string) => phone.run((hash) => void (location.hash = hash), address)
  await goTo('/pages/profile/EditProfile')
  await phone.tap('//button[contains(., "生日")]')
  await phone.tap('//*[@aria-label="年"]//button[normalize-space()="2001年"]')
  await phone.tap('//*[@aria-label="年"]//button[normalize-space()="2001年"][@aria-selected="true"]')
  await phone.tap(button('确定'))
  await phone.see('2001-')
  await phone.tap(button('保存'))
  await expect
    .poll(() => server.requests.of('user/updateUserInfo')[0]?.body)
    .toMatchObject({ birthday: expect.stringMatching(/^2001-/) })
  // The page goes back by itself: an address that is typed in that very moment would be gone back from.
  await phone.see('推荐')

  await goTo('/pages/release/release?type=text&Entrance=RE_MEN')
  await phone.type(field('添加标题'), '来自另一台手机')
  await phone.type(field('添加正文'), '第一行')
  await phone.tap(button('发布动态'))
  await phone.see('条评论')

  await goTo(`/pages/message/chat?userID=${che.id}`)
  await phone.type(field('说点什么吧...'), `在吗${enterKey}`)
  await phone.see('在吗')
})

test('a comment that is read stays where it is while others come, in WebKit as in Chromium', async ({
  phone,
  openPhone,
  server,
}) => {
  const write = async (...texts: string[]) => {
    for (const content of texts) await call(server, 'articleInteract/comment', { articleId: 1, content }, 3)
  }
  await write(...Array.from({ length: 20 }, (_, index) => `第${index}条。`))
  const post = '/pages/article/article?id=1'
  await phone.open(besideTheApp(server.url))
  await phone.run(putEntries, await fetchSession(server.url, me))
  await phone.open(`${server.url}/#${post}`)
  await phone.see('第0条。')
  const page = await openPhone({ as: che.as, address: post })
  await expect(page.getByText('第0条。')).toBeAttached()

  /** Runs in the browser. `before`: where the comment that is read stood; at first it is scrolled to. */
  const look = (before: number | null) => {
    const comments = [...document.querySelectorAll('.article-comment-item')]
    const read = comments.find(({ textContent }) => textContent.includes('第8条。'))!
    if (before === null) read.scrollIntoView({ block: 'center' })
    const { top } = read.getBoundingClientRect()
    return { count: comments.length, top, isInPlace: Math.abs(top - (before ?? top)) < 2 }
  }
  const [inWebKit, inChromium] = [await phone.run(look, null), await page.evaluate(look, null)]
  const leave = () => void (location.hash = '/pages/Setting/AboutPellu')
  await Promise.all([phone.run(leave), page.evaluate(leave)])
  await phone.see('关于')
  await expect(page.locator('.page-host')).toHaveCount(2)
  await write('一', '二', '三', '四', '五', '六')
  const comeBack = () => history.back()
  await Promise.all([phone.run(comeBack), page.evaluate(comeBack)])
  const count = inWebKit.count + 6
  await expect.poll(() => phone.run(look, inWebKit.top)).toMatchObject({ count, isInPlace: true })
  await expect.poll(() => page.evaluate(look, inChromium.top)).toMatchObject({ count, isInPlace: true })

  await phone.tap('//*[contains(@class, "article-footer")]//button[1]')
  await phone.type('//*[@role="textbox"]', '我也来')
  await phone.tap(button('发送'))
  await expect.poll(() => phone.run(look, inWebKit.top)).toMatchObject({ count: count + 1, isInPlace: true })
})

test('in WebKit the goods that one looks at stay where they are while pictures come above them, and others leave', async ({
  phone,
  server,
}) => {
  const picture = '/app/pictures/post-01.webp'
  const pair = [1, 2].map((side) => `<img src="${picture}?${side}" width="50%">`).join('')
  server.db(groupBuys).find(1)!.detail = `<p>实拍</p>${pair}<p>谢谢</p>`
  const show = server.faults.hold({ path: picture, times: 2 })
  await phone.open(besideTheApp(server.url))
  await phone.run(putEntries, await fetchSession(server.url, me))
  await phone.open(`${server.url}/#/pages/GroupOrderdetails/index?groupId=1`)
  await phone.tap(`//*[contains(@class, "good-item") and contains(., "星尘色纸")]${button('加购')}`)
  /** Runs in the browser. */
  const look = () => {
    const goods = [...document.querySelectorAll('.good-item')]
    const find = (name: string) => goods.find(({ textContent }) => textContent.includes(name))
    return {
      isPictured: document.querySelector('.rich-text img')!.clientHeight > 200,
      isShorter: !find('流星徽章'),
      top: find('盲盒徽章')!.getBoundingClientRect().top,
    }
  }
  /** Runs in the browser. */
  const goTo = (selector: string, text: string) => {
    const part = [...document.querySelectorAll(selector)].find(({ textContent }) => textContent.includes(text))!
    const view = part.closest('.pellu-scroll-view')!
    view.scrollTop += part.getBoundingClientRect().top - view.getBoundingClientRect().top
  }
  await phone.run(goTo, '.rich-text p', '谢谢')
  const belowText = near((await phone.run(look)).top)
  show()
  await expect.poll(() => phone.run(look)).toEqual({ isPictured: true, isShorter: false, top: belowText })
  await phone.run(goTo, '.good-item', '盲盒徽章')
  const top = near((await phone.run(look)).top)
  for (const gone of ['流星徽章', '星尘色纸']) {
    server.db(groupGoods).filter(({ name, shopId }) => name === gone && shopId === 1)[0]!.status = shelf.waiting
  }
  await phone.tap(`//*[contains(@class, "goods-sheet")]${button('加购')}`)
  await expect.poll(() => phone.run(look)).toEqual({ isPictured: true, isShorter: true, top })
})

test('in WebKit the tabs of a circle stay under the finger that turns to another', async ({ phone, server }) => {
  await phone.open(besideTheApp(server.url))
  await phone.run(putEntries, await fetchSession(server.url, me))
  await phone.open(`${server.url}/#/pages/circle/HomeCircle?id=1`)
  const posts = () => phone.run(() => document.querySelectorAll('.content-car').length)
  await expect.poll(posts).toBeGreaterThan(3)
  const answer = server.faults.hold({ path: 'article/selectArticleByLike' })
  await phone.run(() => {
    document.querySelector('[role="main"]')!.scrollTop = 300
    const tabs = [...document.querySelectorAll<HTMLElement>('[role="tab"]')]
    tabs.find(({ textContent }) => textContent.trim() === '最新')!.click()
  })
  await expect.poll(posts).toBe(0)
  answer()
  await expect.poll(posts).toBeGreaterThan(3)
  const place = await phone.run(async () => {
    for (let frame = 0; frame < 10; frame++) await new Promise(requestAnimationFrame)
    return document.querySelector('[role="main"]')!.scrollTop
  })
  expect(place).toBe(300)
})

test('in WebKit the number of a line that one is about to tap stays where it is while others leave', async ({
  phone,
  server,
}) => {
  const { id } = stallNamed(server.db, '小熊掌柜的小摊')
  const serve = (count: number) => {
    const paid = ticketsOf(server.db, id).filter(({ status }) => status === queueState.paid)
    for (const ticket of paid.slice(0, count)) ticket.status = queueState.verified
  }
  // The page shows ten: nobody else is to come in above.
  serve(5)
  await phone.open(besideTheApp(server.url))
  await phone.run(putEntries, await fetchSession(server.url, '13800138024'))
  await phone.open(`${server.url}/#/pages/StallManageQueues/index?id=${id}`)
  /** Runs in the browser. */
  const look = () => {
    const tickets = [...document.querySelectorAll('.queue-ticket')]
    const next = tickets.findIndex((ticket) => ticket.classList.contains('holder'))
    return { before: next, top: tickets[next]?.getBoundingClientRect().top ?? 0 }
  }
  await phone.see('剩余')
  const { before, top } = await phone.run(look)
  serve(3)
  await expect.poll(() => phone.run(look)).toEqual({ before: before - 3, top: near(top) })
})

test('in WebKit orders that have changed out of sight come back without moving those in view', async ({
  phone,
  server,
}) => {
  await phone.open(besideTheApp(server.url))
  await phone.run(putEntries, await fetchSession(server.url, me))
  await phone.open(`${server.url}/#/pages/GroupAllOrders/index`)
  await phone.see('全部订单')
  /** Runs in the browser. */
  const goDown = () => {
    const view = document.querySelector('[role="main"]')!
    view.scrollTop = view.scrollHeight
    return [...document.querySelectorAll('.near-block')].filter((block) => !block.childElementCount).length
  }
  await expect.poll(() => phone.run(goDown)).toBeGreaterThan(2)
  /** Runs in the browser: by how many px more than it was scrolled the list has moved in a frame. */
  const goUp = async () => {
    for (const block of document.querySelectorAll<HTMLElement>('.near-block')) {
      if (!block.childElementCount) block.style.height = `${block.clientHeight - 100}px`
    }
    const view = document.querySelector('[role="main"]')!
    const step = 200
    let leap = 0
    while (view.scrollTop > step) {
      const read = document.elementFromPoint(200, 500)!
      const before = read.getBoundingClientRect().top
      view.scrollTop -= step
      for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame)
      leap = Math.max(leap, Math.abs(read.getBoundingClientRect().top - before - step))
    }
    return leap
  }
  expect(await phone.run(goUp)).toBeLessThan(5)
})

test('in WebKit, too, a tap on the tab two screens down leads up to the new posts', async ({ phone, server }) => {
  await phone.open(besideTheApp(server.url))
  await phone.run(putEntries, await fetchSession(server.url, me))
  await phone.open(`${server.url}/#/pages/home/index`)
  await phone.see('推荐')
  /** Runs in the browser: how many screens down. */
  const place = (target: number | null) => {
    const feed = document.querySelector('.scrolling-feed')
    if (feed && target !== null) feed.scrollTop = target * feed.clientHeight
    return feed && { height: feed.scrollHeight / feed.clientHeight, top: feed.scrollTop / feed.clientHeight }
  }
  // More posts come on the way down.
  await expect.poll(async () => (await phone.run(place, 2))?.height).toBeGreaterThan(4)
  await call(server, 'article/pubArticle', { title: '刚到家', content: '累' }, che.id)
  await phone.tap(button('主页'))
  await phone.see('刚到家')
  await expect.poll(() => phone.run(place, null)).toMatchObject({ top: 0 })
})

test('in WebKit a tap on the tab brings one to the top of the chats, whoever writes meanwhile', async ({
  phone,
  server,
}) => {
  await phone.open(besideTheApp(server.url))
  await phone.run(putEntries, await fetchSession(server.url, me))
  await phone.open(`${server.url}/#/pages/message/index`)
  await phone.see('夜航船')
  await connected(server, 1)
  const place = () => phone.run(() => document.querySelector('.swipe-row')!.closest('.pellu-scroll-view')!.scrollTop)
  const write = (name: string, content: string) => {
    const writer = server.db(people).filter((person) => person.name === name)[0]!
    sendPrivateMessage(server, writer, 1, JSON.stringify({ type: 'text', content }))
  }
  await phone.run(() => void (document.querySelector('.swipe-row')!.closest('.pellu-scroll-view')!.scrollTop = 400))
  write('夜航船', '到了吗')
  // The chat has moved up, and those in view stay.
  await expect.poll(place).toBeGreaterThan(440)
  await phone.tap('//*[contains(@class, "tab-bar")]//button[contains(., "消息")]')
  write('蓝莓松饼', '我在门口')
  await phone.see('我在门口')
  await expect.poll(place).toBe(0)
})
