/*
 * Measures long lists in a slowed browser: goods, a cart, orders and the poster of a schedule.
 * Routes stretch the server's answers by repeating its own rows under new ids, while the app pages
 * through them as usual. Each measured step runs inside the page, is undone, and is repeated; the
 * orders are then opened once more and loaded to their end for scrolling and ticking. Routes have
 * to be in place before the step that asks for their data.
 */
import type { Route } from '@playwright/test'
import type { CartCard } from '../src/api/shoppingCart'
import type { SortChartColumn } from '../src/api/grouponSortChart'
import { cartLines } from '../server/commerce/cart'
import { groupBuyNamed } from '../server/groupBuy/groupBuys'
import { boxedGroupBuy } from '../server/groupBuy/sampleBoxes'
import { personNamed } from '../server/world/people'
import { writeStorage } from '../tests/support/browser'
import { openSlowPhone, print } from './phone'

type Row = { id?: number }

const { server, page, close } = await openSlowPhone('13800138003')
console.log('\nLong lists on a processor slowed down four times: until rows fill the screen, and the longest task')

let lastId = 100_000
const renumber = <Item>(row: Item) => ({ ...row, id: ++lastId })
/**
 * Goes round the rows until there are enough: with 3 rows, the fourth item is made from the first
 * again. It needs at least one row, as an empty list would pass undefined to the change.
 */
const again = <Item>(rows: Item[], count: number, change: (row: Item) => Item) =>
  Array.from({ length: count }, (_, at) => change(rows[at % rows.length]!))

/** Has a list answer with so many rows: its own ones, again and again, under new ids. */
async function lengthen(path: string, count: number, change = renumber) {
  // Built from the first answer and then kept, so that a row has the same id whenever its page is
  // asked for again.
  let rows: Row[] | undefined
  await page.route(`**/${path}*`, async (call: Route) => {
    const url = new URL(call.request().url())
    // Without a body the values come from the query as text. The subtraction and multiplication
    // below turn them into numbers, but the sum in slice would join text, hence the Number around
    // the size.
    const asked = call.request().postDataJSON() ?? Object.fromEntries(url.searchParams)
    const envelope = await (await call.fetch()).json()
    rows ??= again(envelope.data, count, change)
    // Page 3 with a size of 20 gives the rows from 40 up to, but not including, 60.
    const [from, size] = [(asked.page - 1) * asked.size, Number(asked.size)]
    await call.fulfill({ json: { ...envelope, data: rows.slice(from, from + size), total: count } })
  })
}

/** Runs in the browser: takes a step, and watches until its rows reach the foot of the screen, and a second longer. */
async function watchStep({ address, button, rows }: { address?: string; button?: string; rows: string }) {
  // The zero keeps Math.max from giving -Infinity when there is no long task.
  const tasks = [0]
  const observer = new PerformanceObserver((list) => tasks.push(...list.getEntries().map(({ duration }) => duration)))
  observer.observe({ entryTypes: ['longtask'] })
  const start = performance.now()
  // The function is sent to the browser as text, so it can use only its argument and what the
  // browser has, none of the helpers around it.
  if (address) location.hash = address
  else
    [...document.querySelectorAll('button')]
      .find(({ ariaLabel, textContent }) => [ariaLabel, textContent].includes(button!))!
      .click()
  do await new Promise(requestAnimationFrame)
  while (
    ![...document.querySelectorAll(rows)].some((row) => {
      // The left edge has to be on the screen, which leaves out rows of a page still beside it,
      // and the bottom has to lie below 80% of the height. On a screen 800 px high, a row ending
      // at 650 px counts.
      const { bottom, left } = row.getBoundingClientRect()
      return left >= 0 && left < innerWidth && bottom > 0.8 * innerHeight
    })
  )
  const took = performance.now() - start
  // Tasks that follow the first rows count too, and the observer gets time to report them before
  // it is disconnected.
  await new Promise((resolve) => setTimeout(resolve, 1000))
  observer.disconnect()
  return { took, longest: Math.max(...tasks) }
}

const median = (values: number[]) => values.sort((a, b) => a - b)[values.length >> 1]!

async function measure(name: string, step: Parameters<typeof watchStep>[0], back: () => Promise<unknown>) {
  const results: Awaited<ReturnType<typeof watchStep>>[] = []
  for (let run = 0; run < 6; run++) {
    results.push(await page.evaluate(watchStep, step))
    await back()
    await page.waitForTimeout(800)
  }
  // The first visit still reads the page's code.
  results.shift()
  // Browsers report tasks as long from 50 ms on, so a zero is printed as "< 50". After the first
  // run is dropped, five are left and the median is the third.
  const longest = Math.round(median(results.map((result) => result.longest)))
  print(name, `${Math.round(median(results.map(({ took }) => took)))} ms, ${longest || '< 50'} ms`)
}

await lengthen('grouponGoodsMaster/select', 200)
const { id: leader } = personNamed(server.db, '团长阿柚')
// Puts the existing cart lines into this person's cart too, so there are shops to repeat; the id
// is left out because each copy is a new line.
for (const line of server.db(cartLines).all()) server.db(cartLines).add({ ...line, id: undefined, userId: leader })
// A shop gets three batches, and the ids inside it are renewed as well, since copies that shared
// them could be taken for the same thing.
await lengthen('shoppingCart/select', 60, (row) => ({
  ...renumber(row),
  originId: ++lastId,
  groupListDto: again((row as CartCard).groupListDto, 3, (batch) => ({ ...batch, batchId: ++lastId })),
}))
await lengthen('grouponOrder/select', 1000)

// Has to be written before the app is opened, so that it starts with this mode.
await writeStorage(page.context(), server.url, { groupMode: 1 })
await page.goto(`${server.url}/#/pages/home/index`)
await page.getByTestId('feed-card').first().waitFor()
const goBack = () => page.goBack()
await measure(
  "200 goods on their seller's page",
  { address: '/pages/GroupCommodity/index?groupId=1', rows: '.goods-card' },
  goBack,
)
await measure('a cart of 60 shops', { address: '/pages/ShoppingCart/index', rows: '.cart-group-card' }, goBack)
await measure('1,000 orders', { address: '/pages/ViewOrder/index?id=1', rows: '.order-card' }, goBack)

await page.evaluate(() => (location.hash = '/pages/ViewOrder/index?id=1'))
await page.locator('.order-card').first().waitFor()
await page.getByRole('button', { name: '标记' }).first().click()
const orders = page.locator('.pellu-scroll-view').last()
// Goes to the foot again and again until the list says that nothing more follows, so all 1,000
// orders are loaded before the scrolling is timed.
while (!(await page.getByText('没有更多了').count())) {
  await orders.evaluate((view) => (view.scrollTop = view.scrollHeight))
  await page.waitForTimeout(20)
}

/** Runs in the browser: goes up through a list, so many px with each frame. */
async function scrollUp(view: Element, pace: number) {
  const frames: number[] = []
  let last = await new Promise<number>(requestAnimationFrame)
  // At 150 px a frame, 200 frames cover up to 30,000 px.
  for (let count = 0; count < 200; count++) {
    view.scrollTop -= pace
    const now = await new Promise<number>(requestAnimationFrame)
    frames.push(now - last)
    last = now
  }
  // The array is sorted before the last value is taken, so pop gives the longest frame.
  return { took: frames.sort((a, b) => a - b)[100]!, longest: frames.pop()! }
}
const frame = await orders.evaluate(scrollUp, 150)
print('a frame while 1,000 orders scroll', `${Math.round(frame.took)} ms, ${Math.round(frame.longest)} ms`)

/** Runs in the browser: taps, and waits until it shows. */
async function tap(button: Element) {
  const start = performance.now()
  ;(button as HTMLElement).click()
  await new Promise(requestAnimationFrame)
  await new Promise((resolve) => setTimeout(resolve))
  return performance.now() - start
}
const times: number[] = []
// Each tap turns the ticks around, so the six times mix ticking and clearing.
for (let run = 0; run < 6; run++) times.push(await page.locator('.tick-all').evaluate(tap))
print('all of them ticked, or none', `${Math.round(median(times))} ms`)

await page.route('**/grouponSortChart/select/**', async (call) => {
  const envelope = await (await call.fetch()).json()
  const columns = envelope.data as SortChartColumn[]
  // Gathers the sets of all columns and leaves out the empty places, so each cell of the long
  // schedule holds a set: 60 columns of 200 make 12,000.
  const sets = columns.flatMap(({ chartDtos }) => chartDtos.filter(Boolean))
  const full = (column: SortChartColumn) => ({ ...column, id: ++lastId, chartDtos: again(sets, 200, renumber) })
  await call.fulfill({ json: { ...envelope, data: again(columns, 60, full) } })
})
const schedule = groupBuyNamed(server.db, boxedGroupBuy).id
await page.evaluate((id) => (location.hash = `/pages/GroupSchedule/index?groupId=${id}`), schedule)
await page.locator('.set-cell').first().waitFor()
const closePoster = () => page.locator('.app-popup').getByRole('button', { name: '关闭' }).click()
// The poster opens over the schedule without a new address, so the step presses a button and is
// undone by closing the popup instead of going back.
await measure('the poster of 60 x 200 sets', { button: '分享排表', rows: '.schedule-poster canvas' }, closePoster)
await close()
