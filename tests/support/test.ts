import { fileURLToPath } from 'node:url'
import { test as base, expect, type BrowserContext, type Page } from '@playwright/test'
import { startServer } from '../../server'
import { signIn } from './browser'
import { keepToasts } from './toasts'

export { expect } from '@playwright/test'
export { samplePassword } from './browser'

export const builtApp = process.env.PELLU_DIST ?? fileURLToPath(new URL('../../dist', import.meta.url))

interface PhoneOptions {
  /** Phone number of the sample person who is signed in on it; nobody when missing. */
  as?: string
  /** Opened first: "/pages/message/index". */
  address?: string
  /** Runs before the app does, for permissions, a clipboard, another width. */
  prepare?: (context: BrowserContext) => Promise<unknown>
}

interface Fixtures {
  server: Awaited<ReturnType<typeof startServer>>
  /** Opens the app on a phone of its own: own storage, own session. */
  openPhone: (options?: PhoneOptions) => Promise<Page>
  /** Console errors that the test provokes on purpose. */
  expectedErrors: RegExp[]
}

/** How the browser tells of an answer that a test has lost. */
const lostAnswer = /ERR_CONTENT_LENGTH_MISMATCH/

/** A page that has just come, or a mask that fades away: both hold off touches for a moment. */
const held = '.arriving, [class*="mask"][class*="leave-active"]'

/** Where a tap is held off, Playwright would scroll about to reach the button: panels side by side would turn. */
function waitWhileHeld(page: Page) {
  // Playwright's own wait looks too rarely, and misses short states. The test may end first.
  const wait = () => page.waitForFunction((selector) => !document.querySelector(selector), held).catch(() => undefined)
  return page.addLocatorHandler(page.locator(held).last(), wait, { noWaitAfter: true })
}

export const test = base.extend<Fixtures>({
  expectedErrors: async ({}, use) => use([]),

  server: async ({}, use) => {
    const server = await startServer({ staticDir: builtApp, quiet: true })
    await use(server)
    await server.close()
  },

  baseURL: async ({ server }, use) => use(server.url),

  openPhone: async ({ browser, server, contextOptions, expectedErrors }, use) => {
    const contexts: BrowserContext[] = []
    const problems: string[] = []
    const report = (text: string) => {
      if (![lostAnswer, ...expectedErrors].some((pattern) => pattern.test(text))) problems.push(text)
    }

    await use(async ({ as, address = '/pages/home/index', prepare } = {}) => {
      const context = await browser.newContext({ ...contextOptions, baseURL: server.url })
      contexts.push(context)
      if (as) await signIn(context, server.url, as)
      await keepToasts(context)
      await prepare?.(context)
      const page = await context.newPage()
      await waitWhileHeld(page)
      page.on('pageerror', (error) => report(`${error.stack ?? error}`))
      page.on('console', (message) => message.type() === 'error' && report(`console: ${message.text()}`))
      await page.goto(`/#${address}`)
      return page
    })

    for (const context of contexts) await context.close()
    expect(problems, 'errors in the app').toEqual([])
    expect(server.unknownCalls, 'calls that the backend does not know').toEqual([])
  },
})
