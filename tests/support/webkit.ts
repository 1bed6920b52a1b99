import { spawn } from 'node:child_process'
import { existsSync, readdirSync } from 'node:fs'
import { createServer, type AddressInfo } from 'node:net'
import { test as base } from './test'

/**
 * A real WebKit, the engine of every iPhone, driven by the WebDriver protocol:
 * Playwright brings its own WebKit only as a download, Debian has one as a package.
 */
const browserPath = (existsSync('/usr/lib') ? readdirSync('/usr/lib') : [])
  .map((folder) => `/usr/lib/${folder}/webkit2gtk-4.1/MiniBrowser`)
  .find(existsSync)

export const hasWebKit =
  Boolean(browserPath) && ['WebKitWebDriver', 'xvfb-run'].every((tool) => existsSync(`/usr/bin/${tool}`))

const elementKey = 'element-6066-11e4-a52e-4f735466cecf'

async function openWebKit() {
  const port = await freePort()
  const driver = spawn(
    'xvfb-run',
    ['-a', '-s', '-screen 0 1000x1200x24', 'WebKitWebDriver', `--port=${port}`],
    // The browser's own sandbox needs rights that a container rarely gives.
    { stdio: 'ignore', detached: true, env: { ...process.env, WEBKIT_DISABLE_SANDBOX_THIS_IS_DANGEROUS: '1' } },
  )

  async function call<Value>(method: string, path: string, body?: unknown): Promise<Value> {
    const answer = await fetch(`http://127.0.0.1:${port}${path}`, {
      method,
      body: body && JSON.stringify(body),
    } as RequestInit)
    const { value } = await answer.json()
    if (value?.error) throw new Error(`${value.error}: ${value.message}`)
    return value
  }

  const { sessionId } = await retry(() =>
    call<{ sessionId: string }>('POST', '/session', {
      capabilities: {
        alwaysMatch: { 'webkitgtk:browserOptions': { binary: browserPath, args: ['--automation'] } },
      },
    }),
  )
  const session = `/session/${sessionId}`
  await call('POST', `${session}/window/rect`, { width: 430, height: 940 })

  /** Runs in the page, which sees only the arguments that it is given. */
  const run = <Value, Arguments extends unknown[]>(
    inPage: (...values: Arguments) => Value | Promise<Value>,
    ...values: Arguments
  ) =>
    call<Value>('POST', `${session}/execute/async`, {
      script: `const [values, done] = arguments; Promise.resolve((${inPage})(...values)).then(done)`,
      args: [values],
    })

  /** The element on the shown page, as soon as it is there; `xpath` begins below the page. */
  const find = (xpath: string) =>
    retry(async () => {
      const found = await call<Record<string, string>>('POST', `${session}/element`, {
        using: 'xpath',
        value: `//*[contains(@class, "page-host") and not(@inert)]${xpath}`,
      })
      return `${session}/element/${found[elementKey]}`
    })

  return {
    run,
    open: (url: string) => call('POST', `${session}/url`, { url }),
    see: async (text: string) => void (await find(`//*[contains(normalize-space(), "${text}")]`)),
    async tap(xpath: string) {
      await find(xpath)
      await run(motionsToEnd)
      await retry(async () => call('POST', `${await find(xpath)}/click`, {}))
    },
    type: (xpath: string, text: string) => retry(async () => call('POST', `${await find(xpath)}/value`, { text })),
    async close() {
      await call('DELETE', session).catch(() => undefined)
      process.kill(-driver.pid!)
    },
  }
}

/** Half of the phones run WebKit, where dates, wheels, gaps and pictures go their own way. */
export const test = base.extend<{ phone: Awaited<ReturnType<typeof openWebKit>> }>({
  phone: async ({}, use) => {
    const phone = await openWebKit()
    await use(phone)
    await phone.close()
  },
})

/** Runs in the browser: the driver taps where something was when it looked, and scrolls what is still on its way. */
async function motionsToEnd() {
  const isMoving = () =>
    document.getAnimations().some(({ playState, effect }) => {
      const isEndless = effect?.getComputedTiming().iterations === Infinity
      return playState === 'running' && !isEndless
    })
  // What has just been tapped begins to move a few frames later.
  for (let still = 0; still < 5; still = isMoving() ? 0 : still + 1) await new Promise(requestAnimationFrame)
}

/** Until it succeeds, for half a minute: drivers answer at once that something is not there yet. */
async function retry<Value>(attempt: () => Promise<Value>): Promise<Value> {
  const end = Date.now() + 30_000
  for (;;) {
    try {
      return await attempt()
    } catch (error) {
      if (Date.now() > end) throw error
      await new Promise((resolve) => setTimeout(resolve, 100))
    }
  }
}

const freePort = () =>
  new Promise<number>((resolve) => {
    const probe = createServer().listen(0, '127.0.0.1', () => {
      const { port } = probe.address() as AddressInfo
      probe.close(() => resolve(port))
    })
  })
