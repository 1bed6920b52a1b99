import type { BrowserContext, Page } from '@playwright/test'
import { chromiumArguments, chromiumPath, fetchSession } from '../support/browser'
import { expect, test as base } from '../support/test'
import { keepToasts } from '../support/toasts'
import { memoryFiles } from './memoryFiles'
import { openShell, phoneOrigin, type Shell, type ShellOptions } from './shell'

export { expect } from '../support/test'

interface Fixtures {
  /** Starts the phone build on a phone of its own, signed in when `as` is given. */
  startPhone: (options?: Partial<ShellOptions> & { as?: string }) => Promise<{
    page: Page
    context: BrowserContext
    shell: Shell
    open: (address: string) => Promise<unknown>
  }>
}

export const test = base.extend<Fixtures>({
  launchOptions: {
    executablePath: chromiumPath(),
    // The phone's page is not of this machine; the backend is.
    args: [...chromiumArguments, '--disable-features=LocalNetworkAccessChecks'],
  },

  startPhone: async ({ browser, server, contextOptions }, use) => {
    const contexts: BrowserContext[] = []
    const errors: string[] = []
    await use(async ({ as, platform, files = memoryFiles(platform), ...options } = {}) => {
      const context = await browser.newContext(contextOptions)
      contexts.push(context)
      if (as) {
        for (const [key, value] of Object.entries(await fetchSession(server.url, as))) files.store(key, value)
      }
      await keepToasts(context)
      // By its number: what a safe page loads by http the browser turns to https, except for such an address.
      const backend = `http://127.0.0.1:${server.port}`
      const shell = await openShell(context, { platform, backend, files, ...options })
      const page = await context.newPage()

      page.on('pageerror', (error) => errors.push(`${error.stack}`))
      await page.goto(phoneOrigin)
      await page.locator('.page-host > *').first().waitFor()
      return { page, context, shell, open: (address) => page.evaluate((hash) => void (location.hash = hash), address) }
    })
    for (const context of contexts) await context.close()
    expect(errors).toEqual([])
  },
})
