import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import { builtApp, expect, test } from './support/test'

const built = (file: string) => join(builtApp, file)
const kilobytes = (file: string) => gzipSync(readFileSync(built(file))).length / 1000

/** Runs in the browser. Pages are fetched ahead after a second, which on a busy machine is before the first card. */
function forgetLongTimers() {
  const start = window.setTimeout
  const startShort = (run: TimerHandler, time = 0, ...values: unknown[]) =>
    time < 1000 ? start(run, time, ...values) : 0
  Object.assign(window, { setTimeout: startShort })
}

test('the home tab stands after 115 KB of scripts and styles in 15 requests', async ({ openPhone }) => {
  const files = new Set<string>()
  const page = await openPhone({
    prepare: async (context) => {
      await context.addInitScript(forgetLongTimers)
      context.on('response', (answer) => {
        const { pathname } = new URL(answer.url())
        if (/\.(js|css)$/.test(pathname)) files.add(pathname.slice(1))
      })
    },
  })
  await expect(page.getByTestId('feed-card').first()).toBeVisible()
  const total = [...files].reduce((sum, file) => sum + kilobytes(file), 0)
  console.log(`home tab: ${total.toFixed(1)} KB in ${files.size} requests`)
  expect(total).toBeLessThan(115)
  expect(files.size).toBeLessThanOrEqual(15)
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
