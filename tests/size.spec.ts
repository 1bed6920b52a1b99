import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import { builtApp, expect, test } from './support/test'

const built = (file: string) => join(builtApp, file)
const kilobytes = (file: string) => gzipSync(readFileSync(built(file))).length / 1000

declare global {
  interface Window {
    filesOfFirstCard?: string[]
  }
}

/** Runs in the browser, which alone knows what had come when the first card stood: more follows in its idle time. */
function watchFirstCard() {
  const filesSoFar = () => performance.getEntriesByType('resource').map(({ name }) => new URL(name).pathname.slice(1))
  const look = () => {
    if (document.querySelector('[data-testid="feed-card"]')) window.filesOfFirstCard = filesSoFar()
    else requestAnimationFrame(look)
  }
  look()
}

test('the home tab stands after 130 KB of scripts and styles in 40 requests', async ({ openPhone }) => {
  const page = await openPhone({ prepare: (context) => context.addInitScript(watchFirstCard) })
  const arrived = await page.waitForFunction(() => window.filesOfFirstCard)
  const files = new Set((await arrived.jsonValue())!.filter((file) => /\.(js|css)$/.test(file)))
  const total = [...files].reduce((sum, file) => sum + kilobytes(file), 0)
  console.log(`home tab: ${total.toFixed(1)} KB in ${files.size} requests`)
  expect(total).toBeLessThan(130)
  expect(files.size).toBeLessThanOrEqual(40)
})

test('no page brings more than 30 KB of its own', () => {
  interface Chunk {
    file: string
    css?: string[]
    isDynamicEntry?: boolean
  }
  const chunks: Record<string, Chunk> = JSON.parse(readFileSync(built('.vite/manifest.json'), 'utf8'))
  const heavy = Object.entries(chunks)
    .filter(([source, chunk]) => source.startsWith('src/pages/') && chunk.isDynamicEntry)
    .map(([source, { file, css = [] }]) => ({
      source,
      size: [file, ...css].reduce((sum, part) => sum + kilobytes(part), 0),
    }))
    .filter(({ size }) => size > 30)
  expect(heavy).toEqual([])
})
