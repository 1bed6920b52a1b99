/**
 * Takes pictures of pages of the running app:
 *   npx tsx scripts/look.ts [--url http://localhost:5173] [--as 13800138000] [--width 390] [--out FOLDER] [--wait 1200] ADDRESS ...
 * An address may be followed by steps: "/pages/home/index >> text=关注 >> .card:nth-child(2)" taps each in turn.
 */
import { mkdirSync } from 'node:fs'
import { parseArgs } from 'node:util'
import { openBrowser, signIn } from '../tests/support/browser'

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    url: { type: 'string', default: 'http://localhost:5173' },
    as: { type: 'string' },
    width: { type: 'string', default: '390' },
    height: { type: 'string', default: '844' },
    out: { type: 'string', default: '.cache/look' },
    wait: { type: 'string', default: '1200' },
  },
})

// Creates parent folders too, and doesn't mind a folder that is already there.
mkdirSync(values.out, { recursive: true })
const browser = await openBrowser()
const context = await browser.newContext({
  viewport: { width: Number(values.width), height: Number(values.height) },
  deviceScaleFactor: 2,
  hasTouch: true,
  locale: 'zh-CN',
  timezoneId: 'Asia/Shanghai',
})
// Comes before any page is opened: the pages below share this context, so each address is seen by
// the same user.
if (values.as) await signIn(context, values.url, values.as)

for (const [index, line] of positionals.entries()) {
  // The spaces belong to the separator. "/a >> text=b" gives the address "/a" and the one step
  // "text=b".
  const [address, ...steps] = line.split(' >> ')
  const page = await context.newPage()
  page.on('console', (message) => message.type() === 'error' && console.log(`  ${address}: ${message.text()}`))
  page.on('pageerror', (error) => console.log(`  ${address}: ${error.stack ?? error}`))
  await page.goto(`${values.url}/#${address}`)
  await page.waitForTimeout(Number(values.wait))
  for (const step of steps) {
    // A step that can't be tapped within four seconds costs one printed line, and the remaining
    // steps and the picture still follow.
    await page
      .click(step, { timeout: 4000 })
      .catch((error) => console.log(`  ${step}: ${String(error).split('\n')[0]}`))
    await page.waitForTimeout(700)
  }
  // The first address "/pages/home/index" at width 390 becomes "1-home_index-390.png". The leading
  // number keeps apart addresses that shorten to the same text or are named twice; a later run
  // with the same arguments overwrites its pictures.
  const name = `${index + 1}-${address!
    .replace(/^\/pages\//, '')
    .replace(/[^\w-]+/g, '_')
    .slice(0, 60)}-${values.width}.png`
  await page.screenshot({ path: `${values.out}/${name}` })
  console.log(`${values.out}/${name}`)
  await page.close()
}
await browser.close()
