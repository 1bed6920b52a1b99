/*
 * Starts a server on the built app, signs a browser context in against it and slows the processor
 * of one page, which a benchmark then drives until it calls `close`. `measure` times one awaited
 * piece of work and passes the rounded figure to `print`, which pads names and values into
 * columns.
 */
import { performance } from 'node:perf_hooks'
import { fileURLToPath } from 'node:url'
import { startServer } from '../server'
import { openBrowser, signIn } from '../tests/support/browser'

/** The built app on a phone whose processor is four times slower than this machine's. */
export async function openSlowPhone(phone = '13800138000') {
  const staticDir = process.env.PELLU_DIST ?? fileURLToPath(new URL('../dist', import.meta.url))
  const server = await startServer({ staticDir, quiet: true })
  const browser = await openBrowser()
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, deviceScaleFactor: 2 })
  // The login goes to the context before the page exists, so the page is signed in from its first
  // load.
  await signIn(context, server.url, phone)
  const page = await context.newPage()
  const devTools = await context.newCDPSession(page)
  await devTools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  const close = async () => {
    await browser.close()
    await server.close()
  }
  return { server, page, devTools, close }
}

export const print = (name: string, value: string) => console.log(name.padEnd(52) + value.padStart(12))

export async function measure(name: string, work: () => Promise<unknown>) {
  const start = performance.now()
  await work()
  print(name, `${Math.round(performance.now() - start)} ms`)
}
