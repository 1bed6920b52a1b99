/*
 * Measures the composer in a slowed browser: opening it, adding nine generated photographs, and
 * typing beside them. Each step needs the state the one before it left, from the home page to the
 * form with nine pictures in it. The photographs lie in a temporary folder, which is removed once
 * the browser is closed.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import sharp from 'sharp'
import { measure, openSlowPhone, print } from './phone'

/** Nine photographs as a phone takes them: 12 megapixels, some megabytes each. */
const folder = mkdtempSync(join(tmpdir(), 'photographs-'))
const photographs = await Promise.all(
  Array.from({ length: 9 }, async (_, index) => {
    const file = join(folder, `${index}.jpg`)
    // Noise keeps the JPEG large; a plain colour would shrink to very little.
    const noise = { type: 'gaussian', mean: 128, sigma: 8 } as const
    await sharp({ create: { width: 3000, height: 4000, channels: 3, background: '#dbe9ff', noise } })
      .jpeg({ quality: 80 })
      .toFile(file)
    return file
  }),
)

const { server, page, close } = await openSlowPhone()
await page.goto(`${server.url}/#/pages/home/index`)
await page.locator('.page-host > *').first().waitFor()

console.log('\nComposer on a processor slowed down four times')
const title = page.getByPlaceholder('添加标题')
await measure('open it', async () => {
  await page.evaluate(() => (location.hash = '#/pages/release/release?type=image&Entrance=RE_MEN'))
  await title.waitFor()
})
await measure('pick, upload and show nine photographs', async () => {
  // Waits for the chooser before the click, as an event that fires earlier would be missed.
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
    // The timer set within the frame callback runs after that callback is over, so the time takes
    // in the work of the frame and not just the input event.
    await new Promise((drawn) => requestAnimationFrame(() => setTimeout(drawn)))
    times.push(performance.now() - start)
  }
  return times.sort((a, b) => a - b)
})
// With 24 sorted times, index 12 is the upper middle and index 23 the slowest.
print('type a letter beside them, until it is drawn', `${Math.round(frames[12]!)} ms`)
print('the slowest of 24 letters', `${Math.round(frames[23]!)} ms`)

await close()
rmSync(folder, { recursive: true })
