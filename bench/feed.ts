/*
 * Measures the feed in a slowed browser: a first start and a reload on a slow network, opening a
 * card twice, and scrolling until a thousand cards are in the page. The network limits are lifted
 * after the two starts, so the later numbers depend on the processor rather than the connection.
 * The route that multiplies the posts comes last, so that the earlier steps see the server's own
 * answers.
 */
import { gzipSync } from 'node:zlib'
import type { Response } from '@playwright/test'
import { measure, openSlowPhone, print } from './phone'

const { server, page, devTools, close } = await openSlowPhone()
console.log('\nFeed on a processor slowed down four times')

// A crowded hall: 1.6 Mbit/s and 150 ms each way.
const hall = { offline: false, latency: 150, downloadThroughput: 200_000, uploadThroughput: 90_000 }
const home = `${server.url}/#/pages/home/index`
const cards = page.getByTestId('feed-card')

const code: Response[] = []
const remember = (answer: Response) => void (/\.(js|css)$/.test(new URL(answer.url()).pathname) && code.push(answer))
page.on('response', remember)
await devTools.send('Network.enable')
// Throughput is given in bytes a second: 200,000 times 8 makes the 1.6 Mbit/s.
await devTools.send('Network.emulateNetworkConditions', hall)
await measure('first start in a crowded hall, until the feed shows', async () => {
  await page.goto(home)
  await cards.first().waitFor()
})
// Stops before the reload, or its scripts and styles would be counted a second time.
page.off('response', remember)
/**
 * Compresses the bodies here, so the sum doesn't depend on how the server sends them.
 */
const sizes = await Promise.all(code.map(async (answer) => gzipSync(await answer.body()).length))
print('scripts and styles for it', `${(sizes.reduce((sum, size) => sum + size, 0) / 1000).toFixed(1)} KB`)
await measure('the next start', async () => {
  await page.reload()
  await cards.first().waitFor()
})
await devTools.send('Network.emulateNetworkConditions', {
  ...hall,
  latency: 0,
  downloadThroughput: -1,
  uploadThroughput: -1,
})

for (const visit of ['first', 'second']) {
  await page.waitForTimeout(1500)
  const took = await page.evaluate(async () => {
    const card = document.querySelector<HTMLElement>('[data-testid=feed-card]')!
    const start = performance.now()
    card.click()
    // Looks for a picture on a page that lies after another one and isn't inert, so pictures in
    // the feed below don't end the wait.
    while (!document.querySelector('.page-host ~ .page-host:not([inert]) img[src*="post-"]')) {
      await new Promise((resolve) => requestAnimationFrame(resolve))
    }
    return performance.now() - start
  })
  print(`tap a card until its picture stands on its page, ${visit} time`, `${Math.round(took)} ms`)
  await page.waitForTimeout(800)
  await page.goBack()
  // The opened page has to be gone from the document, or the second visit could find its picture
  // at once.
  await page.waitForFunction(() => location.hash.includes('home') && !document.querySelector('.page-host ~ .page-host'))
}

// The town has some 150 posts: the same rows come again under new ids until there are a thousand.
let lastId = 100_000
await page.route('**/article/selectArticleByLike', async (route) => {
  // The last digit of lastId picks the page: 100,000 asks for page 1, 100,007 for page 8.
  const answer = await route.fetch({ postData: { ...route.request().postDataJSON(), page: 1 + (lastId % 10) } })
  const envelope = (await answer.json()) as { data: { id: number }[] }
  await route.fulfill({ json: { ...envelope, data: envelope.data.map((row) => ({ ...row, id: ++lastId })) } })
})
await page.reload()
await cards.first().waitFor()
const frames = await page.evaluate(async () => {
  const list = document.querySelector<HTMLElement>('.scrolling-feed')!
  const lengths: number[] = []
  // The promise resolves with the timestamp of the frame, so the differences below are the
  // distances between frames.
  let before = await new Promise<number>(requestAnimationFrame)
  while (document.querySelectorAll('[data-testid=feed-card]').length < 1000) {
    list.scrollTop += 90
    const now = await new Promise<number>(requestAnimationFrame)
    lengths.push(now - before)
    before = now
  }
  return lengths
})
print('scroll through a thousand cards: frames', String(frames.length))
// Between the multiples of 16.7 ms, which rounding moves to either side.
for (const limit of [25, 40])
  print(`of them over ${limit} ms`, String(frames.filter((length) => length > limit).length))
print('the longest', `${Math.round(Math.max(...frames))} ms`)
await close()
