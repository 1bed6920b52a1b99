import { expect, it } from 'vitest'
import { usePagedList } from '../src/composables/usePagedList'
import { createChance } from './simulation/chance'
import { createTimeline } from './simulation/timeline'

interface Row {
  id: number
  name: string
}

const settle = () => new Promise((resolve) => setImmediate(resolve))
const size = 5

/** Somebody scrolls, pulls, edits and deletes on a slow line, while rows leave elsewhere. Answers what is wrong at rest. */
async function walk(seed: number) {
  const chance = createChance(seed)
  const time = createTimeline(0)
  let stored: Row[] = Array.from({ length: chance.between(8, 32) }, (_, id) => ({ id, name: 'as it was' }))

  /** The server does it some time after it left here, and its answer comes some time after that. */
  const send = <Result>(work: () => Result) =>
    new Promise<Result>((resolve) => {
      const delay = () => chance.pick([1, 20, 300, 2000])
      time.after(delay(), () => {
        const result = work()
        time.after(delay(), () => resolve(result))
      })
    })

  const list = usePagedList<Row>({
    end: chance.pick(['short page', 'total', 'either']),
    size,
    load: (page) =>
      send(() => {
        const data = stored.slice((page - 1) * size, page * size)
        return { code: 200, success: true, message: '', data, total: stored.length }
      }),
  })

  const drop = (id: number) => void (stored = stored.filter((row) => row.id !== id))
  const removed: number[] = []
  async function remove(id: number) {
    await send(() => drop(id))
    removed.push(id)
    list.remove(id)
  }
  const underWay = new Set<number>()
  async function change(id: number, name: string) {
    if (underWay.has(id)) return
    underWay.add(id)
    await send(() => void (stored = stored.map((row) => (row.id === id ? { id, name } : row))))
    list.change(id, { name })
    underWay.delete(id)
  }

  const deeds: [weight: number, run: (at: number) => unknown][] = [
    [10, () => list.refresh()],
    [5, () => list.renew()],
    [40, () => list.more()],
    [15, () => list.rows.value.length && remove(chance.pick(list.rows.value).id)],
    [15, (at) => list.rows.value.length && change(chance.pick(list.rows.value).id, `changed at ${at}`)],
    [15, () => stored.length && drop(chance.pick(stored).id)],
  ]
  const drawn = deeds.flatMap(([weight, run]) => Array.from({ length: weight }, () => run))

  void list.refresh()
  for (let step = 0, at = 0; step < 25; step++) {
    at += chance.between(1, 1200)
    time.at(at, () => void chance.pick(drawn)(at))
  }
  for (let end = 100_000; end < 4_000_000 && !(end > 100_000 && list.finished.value); end += 100_000) {
    await time.runUntil(end, settle)
    void list.more()
  }

  const shown = list.rows.value
  const known = (id: number) => shown.filter((row) => row.id === id)
  return [
    ...shown.filter(({ id }) => removed.includes(id)).map(({ id }) => `${id} is back`),
    ...shown.filter(({ id }) => known(id).length > 1).map(({ id }) => `${id} shows twice`),
    ...stored.filter(({ id }) => !known(id).length).map(({ id }) => `${id} is missing`),
    ...stored.filter(({ id, name }) => known(id).some((row) => row.name !== name)).map(({ id }) => `${id} is outdated`),
  ].map((fault) => `walk ${seed}: ${fault}`)
}

it('shows each row of the server once and as it is, whenever the answers come', async () => {
  const faults: string[] = []
  for (let seed = 0; seed < 1000; seed++) faults.push(...(await walk(seed)))
  expect(faults).toEqual([])
})
