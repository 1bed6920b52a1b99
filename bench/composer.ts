import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { performance } from 'node:perf_hooks'
import { fileURLToPath } from 'node:url'
import sharp from 'sharp'
import { startServer } from '../server'
import { openBrowser, signIn } from '../tests/support/browser'

/** Nine photographs as a phone takes them: 12 megapixels, some megabytes each. */
const folder = mkdtempSync(join(tmpdir(), 'photographs-'))
const photographs = await Promise.all(
  Array.from({ length: 9 }, async (_, index) => {
    const file = join(folder, `${index}.jpg`)
    const noise = { type: 'gaussian', mean: 128, sigma: 8 } as const
    await sharp({ create: { width: 3000, height: 4000, channels: 3, background: '#dbe9ff', noise } })
      .jpeg({ quality: 80 })
      .toFile(file)
    return file
  }),
)

const staticDir = process.env.PELLU_DIST ?? fileURLToPath(new URL('../dist', import.meta.url))
const server = await startServer({ staticDir, quiet: true })
const browser = await openBrowser()
const context = await browser.newContext({ viewport: { width: 390, height: 844 }, deviceScaleFactor: 2 })
await signIn(context, server.url, '13800138000')
const page = await context.newPage()
await page.goto(`${server.url}/#/pages/home/index`)
await page.locator('.page-host > *').first().waitFor()
const devTools = await context.newCDPSession(page)
await devTools.send('Emulation.setCPUThrottlingRate', { rate: 4 })

async function measure(name: string, work: () => Promise<unknown>) {
  const start = performance.now()
  await work()
  console.log(name.padEnd(44) + `${Math.round(performance.now() - start)} ms`.padStart(9))
}

console.log('Composer on a processor slowed down four times')
const title = page.getByPlaceholder('添加标题')
await measure('open it', async () => {
  await page.evaluate(() => (location.hash = '#/pages/release/release?type=image&Entrance=RE_MEN'))
  await title.waitFor()
})
await measure('pick, upload and show nine photographs', async () => {
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: '添加图片' }).click()
  await (await chooser).setFiles(photographs)
  await page.getByRole('button', { name: '查看第9张图片' }).waitFor()
})

await title.focus()
const frames = await page.evaluate(async () => {
  const field = document.activeElement as HTMLInputElement
  const times: number[] = []
  for (let letter = 0; letter < 24; letter++) {
    const start = performance.now()
    field.value += '漫'
    field.dispatchEvent(new InputEvent('input', { bubbles: true }))
    await new Promise((drawn) => requestAnimationFrame(() => setTimeout(drawn)))
    times.push(performance.now() - start)
  }
  return times.sort((a, b) => a - b)
})
console.log('type a letter beside them, until it is drawn'.padEnd(44) + `${Math.round(frames[12]!)} ms`.padStart(9))
console.log('the slowest of 24 letters'.padEnd(44) + `${Math.round(frames[23]!)} ms`.padStart(9))

await browser.close()
await server.close()
rmSync(folder, { recursive: true })
