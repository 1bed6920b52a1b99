// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import type { PageRoute } from './stack'

/** A browser's history: moves arrive later, as an event. */
class FakeHistory {
  /**
   * Starts like a fresh tab: one entry without state or hash. The list outlives a launch of the
   * app, which is how a test gets its "reload".
   */
  entries: { state: unknown; hash: string }[] = [{ state: null, hash: '' }]
  at = 0
  /** Moves that were asked for and have not arrived. */
  moving = 0
  /**
   * Filled by the stubbed `addEventListener` when the app starts listening; until then an arriving
   * move is told to nobody.
   */
  moved = () => {}

  /**
   * Hands out a copy, as a browser does, so changing what was read can't alter the stored entry.
   */
  get state() {
    return structuredClone(this.entries[this.at]!.state)
  }
  get hash() {
    return this.entries[this.at]!.hash
  }
  /**
   * Steps forward first, then cuts off everything from there on: a push at 2 of the entries 0 to 4
   * drops 3 and 4 and becomes the new 3.
   */
  pushState(state: unknown, _: string, hash: string) {
    this.entries.splice(++this.at, Infinity, { state: structuredClone(state), hash })
  }
  /**
   * Leaves the position and the entries ahead of it alone, so "forward" still works after a
   * replace.
   */
  replaceState(state: unknown, _: string, hash: string) {
    this.entries[this.at] = { state: structuredClone(state), hash }
  }
  /**
   * The target is worked out on arrival, not when asked: two `go(-1)` in a row from 2 end at 0. A
   * move beyond either end stops counting as under way but changes nothing and sends no event.
   */
  go(steps: number) {
    this.moving++
    setTimeout(() => {
      this.moving--
      const next = this.at + steps
      if (!this.entries[next]) return
      this.at = next
      this.moved()
    }, 1)
  }
}

const home = '/pages/home/index'
const messages = '/pages/message/index'
const route = (path: string): PageRoute => ({
  path: path as PageRoute['path'],
  title: '',
  tab: [home, messages].includes(path),
  motion: { animation: 'none', duration: 0 },
  load: async () => ({}),
})

let browser: FakeHistory
let app: typeof import('.') & typeof import('./stack')

/**
 * Resetting the modules gives empty `stack` and `tabs` while `browser` keeps its entries, so a
 * second call acts as a reload. Both imports come after the reset and share one `stack` module.
 * Routes must be known before `startNavigation`, which looks them up to restore pages.
 */
async function launchApp() {
  vi.resetModules()
  app = { ...(await import('.')), ...(await import('./stack')) }
  app.useRoutes((path) => (path.startsWith('/pages/') ? route(path) : undefined))
  app.startNavigation(home)
}

beforeEach(async () => {
  // Time passes in steps, not by the clock: on a busy machine a wait would end before what it waits for.
  vi.useFakeTimers().setTimerTickMode('nextTimerAsync')
  // The stubs must stand before `launchApp`, which reads the history and registers its listener at
  // once.
  browser = new FakeHistory()
  vi.stubGlobal('history', browser)
  vi.stubGlobal('location', browser)
  // The event's name is ignored and the latest listener wins. It goes to whichever `browser` is
  // current at that moment, so a test that swaps the browser has to launch again.
  vi.stubGlobal('addEventListener', (_: string, moved: () => void) => (browser.moved = moved))
  await launchApp()
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

const open = () => app.stack.map((entry) => entry.address.replace('/pages/', ''))

/** Until no move has been under way for some turns. */
async function settled() {
  // One arrived move can make the app ask for another, as when a held page sends the browser
  // forward again. Hence the count starts over whenever something is moving.
  for (let quietTurns = 0; quietTurns < 5; quietTurns = browser.moving ? 0 : quietTurns + 1) {
    await new Promise((resolve) => setTimeout(resolve, 1))
  }
}

describe('the page stack', () => {
  it('ends where the user meant when navigations follow each other at once', async () => {
    // Not awaited on purpose: the three calls have to queue up and run in the order they were
    // made.
    void app.openPage('/pages/policy/index', { id: 1 })
    void app.goBack()
    await app.openPage('/pages/policy/index', { id: 2 })
    expect(open()).toEqual(['home/index', 'policy/index?id=2'])
  })

  it('hands over any text as it was, also to the same page opened twice', async () => {
    const record = { name: '100% & ?#=', list: [1] }
    await app.openPage('/pages/policy/index', { record, text: '50%&?汉服' })
    await app.openPage('/pages/policy/index', { text: 'second' })
    expect(JSON.parse(app.stack[1]!.query.record!)).toEqual(record)
    expect(app.stack.map((entry) => entry.query.text)).toEqual([undefined, '50%&?汉服', 'second'])
    // A percent sequence that can't be decoded comes back as written instead of throwing.
    expect(app.pageQuery('/a?broken=%E0%A4%A')).toEqual({ broken: '%E0%A4%A' })
  })

  it('goes back with the browser and restores pages below and above from a reload', async () => {
    await app.openPage('/pages/policy/index')
    await app.openPage('/pages/Report/index', { id: 5 })
    await launchApp()
    expect(open()).toEqual(['home/index', 'policy/index', 'Report/index?id=5'])
    browser.go(-2)
    await settled()
    expect(open()).toEqual(['home/index'])
    // The page above was dropped from the stack, so it is built again from what the history entry
    // recorded.
    browser.go(1)
    await settled()
    expect(open()).toEqual(['home/index', 'policy/index'])
  })

  it('shows no record that a page was handed, and has it again after a reload', async () => {
    const form = app.pageAddress('/pages/ShippingAddress/AddAddress' as typeof home, {
      data: { person: '林小满' },
      id: 7,
    })
    await app.openPage('/pages/login/MobileLogin' as typeof home, { redirect: form })
    // The end of the pattern matters: nothing may follow `id=7`, so `data` is not in the address
    // bar.
    expect(decodeURIComponent(browser.hash)).toMatch(/AddAddress\?id=7$/)
    await launchApp()
    expect(app.stack[1]!.query.redirect).toBe(form)
  })

  it('opens pages for somebody whose name ends in half an emoji', async () => {
    // A lone surrogate can't be percent-encoded: `encodeURIComponent` throws on it. The half is
    // dropped, the whole emoji stays.
    await app.openPage('/pages/Report/index', { name: '满满\uD83D', from: '😀' })
    expect(app.stack[1]!.query).toEqual({ name: '满满', from: '😀' })
  })

  it('gives no record of before a relaunch back, also where the app was opened twice in one tab', async () => {
    await app.openPage('/pages/policy/index', { data: { person: '林小满' } })
    // Stands for the second opening: an entry without state, on top of those the first one left.
    browser.pushState(null, '', `#${messages}`)
    await launchApp()
    await app.relaunch('/pages/login/MobileLogin')
    const shown: string[] = []
    while (browser.at) {
      browser.go(-1)
      await settled()
      shown.push(...open())
    }
    // Proves that the walk back really met the old page; without it the next check could pass on
    // an empty list.
    expect(shown).toContain('policy/index')
    expect(shown.join()).not.toContain('data')
  })

  it('leaves no page blocked by what the one above was waiting for', async () => {
    const { overlayTexts, showOverlay } = await import('../messages')
    await app.openPage('/pages/policy/index')
    showOverlay('上传中')
    await app.pressBack()
    expect(overlayTexts.value).toEqual([])
  })

  it('lets a page hold the user back, but not the code', async () => {
    await app.openPage('/pages/policy/index')
    // Holds only the user: `goBack` asks the guards with 'code' and gets through.
    app.stack[1]!.backGuards.push((by) => by === 'user')
    browser.go(-1)
    await settled()
    expect(open()).toEqual(['home/index', 'policy/index'])
    // The position equals the number of open pages, since one entry lies beneath the lowest. The
    // held move was therefore undone.
    expect(browser.at).toBe(2)
    // True although nothing closed: false would mean that the app itself should be left.
    expect(await app.pressBack()).toBe(true)
    expect(open()).toHaveLength(2)
    expect(await app.goBack()).toBe(true)
    expect(open()).toEqual(['home/index'])
  })

  it('closes an open question before it leaves a page', async () => {
    const { askDialog } = await import('../messages')
    await app.openPage('/pages/policy/index')
    for (const back of [() => browser.go(-1), () => app.pressBack()]) {
      const answer = askDialog({ text: '?' })
      void back()
      expect(await answer).toMatchObject({ confirm: false, dismissed: true })
      // The browser's own back has already moved the history, so the way forward again must end
      // before the next round.
      await settled()
      expect(open()).toEqual(['home/index', 'policy/index'])
    }
  })

  it('goes back from the lowest page to the home tab, and from there out of the app, unless the page holds', async () => {
    browser = new FakeHistory()
    browser.pushState(null, '', '')
    vi.stubGlobal('history', browser)
    vi.stubGlobal('location', browser)
    await launchApp()
    // Taken after the launch, because only then has the app put its listener there.
    const moved = browser.moved
    browser.moved = () => void (browser.at && moved()) // At 0 stands another site.
    let held = true
    app.stack[0]!.backGuards.push(() => held)
    browser.go(-1)
    await settled()
    expect(browser.hash).toBe(`#${home}`)
    held = false
    await app.replacePage('/pages/login/MobileLogin')
    browser.go(-1)
    await settled()
    expect(open()).toEqual(['home/index'])
    browser.go(-1)
    await settled()
    expect(browser.at).toBe(0)
  })

  it('waits only once for a browser that has forgotten the way back', async () => {
    await app.openPage('/pages/policy/index')
    await app.openPage('/pages/Report/index')
    // Only the current entry is left, so the step back that `goBack` asks for never arrives and
    // the app has to go on without it.
    browser.entries.splice(0, browser.at)
    browser.at = 0
    const before = Date.now()
    await app.goBack()
    expect(open()).toEqual(['home/index', 'policy/index'])
    expect(browser.hash).toBe('#/pages/policy/index')
    // The clock is faked along with the timers, so this measures simulated waiting and not the
    // speed of the machine.
    expect(Date.now() - before).toBeLessThanOrEqual(400)
  })

  it('keeps tab pages alive across switching and drops the one that is replaced', async () => {
    const first = app.stack[0]!
    await app.openPage('/pages/policy/index')
    await app.switchTab(messages)
    await app.switchTab(home)
    expect(app.stack[0]).toBe(first)
    expect(browser.at).toBe(1)
    await app.replacePage('/pages/login/MobileLogin', { redirect: `${home}?x=1` })
    expect(app.tabs.has(home)).toBe(false)
    // Leads to a tab page, so it is switched to, and a tab entry is made from the path alone:
    // `?x=1` is gone.
    await app.replacePage(app.stack[0]!.query.redirect as typeof home)
    expect(open()).toEqual(['home/index'])
    expect(app.stack[0]).not.toBe(first)
  })

  it('builds tab pages anew after a sign-out, and keeps what else is open', async () => {
    const { emitAppEvent } = await import('../events')
    await app.switchTab(messages)
    await app.switchTab(home)
    await app.openPage('/pages/policy/index')
    await app.openPage('/pages/Report/index')
    const [tab, page] = app.stack
    emitAppEvent('logout')
    // Only the tab at the bottom of the stack is built again at once; the other one waits until it
    // is opened.
    expect([...app.tabs.keys()]).toEqual([home])
    browser.go(-1)
    await settled()
    expect(app.stack[1]).toBe(page)
    browser.go(-1)
    await settled()
    expect(open()).toEqual(['home/index'])
    // The key is new but the id is kept, so the history still recognises the page and going back
    // doesn't rebuild the stack.
    expect(app.stack[0]!.key).not.toBe(tab!.key)
  })

  it('carries events both ways and keeps them until the other side listens', async () => {
    const heard: unknown[] = []
    const channel = await app.openPage('/pages/policy/index', {}, { events: { change: (value) => heard.push(value) } })
    const { toOpener } = app.stack[1]!
    toOpener.emit('change', 1)
    // Sent before anybody listens for it; the channel keeps it until the `on` below.
    channel.emit('start', 2)
    toOpener.on('start', (value) => heard.push(value))
    toOpener.emit('later', 3)
    channel.on('later', (value) => heard.push(value))
    expect(heard).toEqual([1, 2, 3])
  })

  it('never loses step with the browser, whatever is pressed in whatever order', async () => {
    // All seeds run on the same app, so a later one starts from the stack and history that the
    // earlier ones left.
    for (let seed = 1; seed <= 12; seed++) {
      let state = seed
      // Repeatable pseudo-random numbers: seed 1 gives 48271 first, and 48271 % 8 picks move 7.
      // The product stays far below 2^53, so no digits are lost.
      const random = (below: number) => (state = (state * 48271) % 2147483647) % below
      for (let step = 0; step < 25; step++) {
        const moves = [
          () => app.openPage('/pages/policy/index', { step }),
          () => app.openPage('/pages/Report/index', { step }),
          () => app.goBack(1 + random(3)),
          () => app.pressBack(),
          () => app.replacePage('/pages/Feedback/index', { step }),
          () => app.switchTab(random(2) ? home : messages),
          () => browser.go(-1),
          () => browser.go(1),
        ]
        // Not awaited, so moves overlap; about half the time the next line lets them finish first.
        void moves[random(moves.length)]!()
        if (random(2)) await settled()
      }
      // Queued behind everything still pending, so once it resolves the app's earlier navigations
      // are done and the top page is known.
      await app.openPage('/pages/Wallet/index')
      await settled()
      const top = app.stack[app.stack.length - 1]!
      expect(browser.hash, `seed ${seed}`).toBe(`#${top.address}`)
      expect((browser.state as { pages: unknown[] }).pages, `seed ${seed}`).toHaveLength(app.stack.length)
    }
  }, 30_000)
})
