import { describe, expect, it } from 'vitest'
import type { ApiResponse } from '@/api/request'
import { forReader } from './forReader'
import { usePagedList, type PagedListOptions } from './usePagedList'

interface Row {
  id: number | string
  name?: string
}

const rows = (from: number, count: number): Row[] => Array.from({ length: count }, (_, index) => ({ id: from + index }))
const answer = (data: Row[], total?: number): ApiResponse<Row[]> => ({
  code: 200,
  success: true,
  message: '',
  data,
  total,
})

/** A list whose pages the test answers by hand, in any order. */
function listed(options: Partial<PagedListOptions<Row>> = {}) {
  const asked: { page: number; settle: (data: Row[], total?: number) => Promise<void>; fail: () => Promise<void> }[] =
    []
  const list = usePagedList<Row>({
    load: (page) =>
      new Promise((resolve, reject) =>
        asked.push({
          page,
          settle: async (data, total) => (resolve(answer(data, total)), void (await Promise.resolve())),
          fail: async () => (reject(new Error('offline')), void (await Promise.resolve())),
        }),
      ),
    ...options,
  })
  return { list, asked, ids: () => list.rows.value.map((row) => row.id) }
}
const turn = () => new Promise((resolve) => setTimeout(resolve))

describe('a paged list', () => {
  it('drops a page that arrives after a pull-down started again', async () => {
    const { list, asked, ids } = listed()
    void list.refresh()
    await asked[0]!.settle(rows(1, 10))
    await turn()
    void list.more()
    void list.refresh()
    expect(asked.map(({ page }) => page)).toEqual([1, 2, 1])
    await asked[2]!.settle(rows(101, 10))
    await asked[1]!.settle(rows(11, 10))
    await turn()
    expect(ids()).toEqual(rows(101, 10).map((row) => row.id))
    expect(list.loading.value).toBe(false)
  })

  it.each(['settles', 'fails'])('keeps the rows of whoever has read on when a refresh %s, and goes on', async (end) => {
    const { list, asked, ids } = listed({ isFeed: true })
    let hasReadOn = true
    const pull = () => forReader(() => hasReadOn, list.refresh)
    void pull()
    await asked[0]!.settle(rows(1, 10))
    await turn()
    void list.more()
    await asked[1]!.settle(rows(11, 10))
    await turn()
    const pulled = pull()
    await (end === 'fails' ? asked[2]!.fail() : asked[2]!.settle(rows(101, 4)))
    expect(await pulled).toBe(false)
    expect(ids()).toEqual(rows(1, 20).map((row) => row.id))
    expect([list.loading.value, list.failed.value, list.finished.value]).toEqual([false, false, false])
    void list.more()
    expect(asked[3]!.page).toBe(3)

    hasReadOn = false
    void pull()
    await asked[4]!.settle(rows(101, 4))
    await turn()
    expect(ids()).toEqual([101, 102, 103, 104])
  })

  it('reads all pages anew at once for whoever has pulled and read on, and goes on behind them', async () => {
    const { list, asked, ids } = listed()
    void list.refresh()
    await asked[0]!.settle(rows(1, 10))
    await turn()
    void list.more()
    await asked[1]!.settle(rows(11, 10))
    await turn()
    void forReader(() => true, list.refresh)
    for (const index of [2, 3]) {
      await asked[index]!.settle(rows(101, 10))
      await turn()
      expect(ids()).toEqual(rows(1, 20).map((row) => row.id))
    }
    await asked[4]!.settle(rows(111, 10))
    await turn()
    expect(ids()).toEqual(rows(101, 20).map((row) => row.id))
    void list.more()
    expect(asked.map(({ page }) => page)).toEqual([1, 2, 1, 1, 2, 3])
  })

  it('reads what is left in few rounds, and goes on from its end', async () => {
    const { list, asked, ids } = listed()
    void list.refresh()
    await asked[0]!.settle(rows(1, 10))
    await turn()
    void list.rest()
    for (const [at, count] of [10, 10, 10, 10, 4, 0, 0].entries()) {
      await asked[at + 1]!.settle(rows(at * 10 + 11, count))
      await turn()
    }
    expect(asked.map(({ page }) => page)).toEqual([1, 2, 3, 4, 5, 6, 7, 8])
    expect(ids()).toEqual(rows(1, 54).map(({ id }) => id))
    expect(list.finished.value).toBe(true)
    void list.renew()
    expect(asked.slice(8).map(({ page }) => page)).toEqual([1, 2, 3, 4, 5, 6])
  })

  it('asks a failed page again instead of skipping it', async () => {
    const { list, asked, ids } = listed()
    void list.refresh()
    await asked[0]!.settle(rows(1, 10))
    await turn()
    void list.more()
    await asked[1]!.fail()
    await turn()
    expect(list.failed.value).toBe(true)
    expect(list.state.value).toBe('ready')
    void list.more()
    expect(asked[2]!.page).toBe(2)
    await asked[2]!.settle(rows(11, 3))
    await turn()
    expect(ids()).toHaveLength(13)
    expect(list.finished.value).toBe(true)
    void list.more()
    expect(asked).toHaveLength(3)
  })

  it('asks a failed refresh again, also when the old rows were all there were', async () => {
    const { list, asked, ids } = listed()
    void list.refresh()
    await asked[0]!.settle(rows(1, 10))
    await turn()
    void list.more()
    await asked[1]!.settle(rows(11, 3))
    await turn()
    void forReader(() => true, list.refresh)
    await asked[2]!.fail()
    await turn()
    expect(ids()).toHaveLength(13)
    void list.more()
    expect(asked.slice(3).map(({ page }) => page)).toEqual([1, 2])
  })

  it('does not claim to have ended while an emptied list is loading', async () => {
    const { list, asked } = listed({ emptyFirst: true })
    void list.refresh()
    await asked[0]!.settle(rows(1, 3))
    await turn()
    expect(list.finished.value).toBe(true)
    void list.refresh()
    expect(list.finished.value).toBe(false)
  })

  it('goes on after a failed refresh from where the old rows end', async () => {
    const { list, asked, ids } = listed()
    void list.refresh()
    await asked[0]!.settle(rows(1, 10))
    await turn()
    void list.refresh()
    await asked[1]!.fail()
    await turn()
    void list.more()
    await asked[2]!.settle(rows(11, 10))
    await turn()
    expect(ids()).toEqual(rows(1, 20).map((row) => row.id))
  })

  it.each([
    ['short page', 4, 9, true],
    ['short page', 10, 10, false],
    ['total', 4, 9, false],
    ['total', 10, 10, true],
    ['either', 4, 9, true],
    ['either', 10, 10, true],
    ['either', 10, 11, false],
    ['never', 4, 4, false],
    ['total', 10, undefined, false],
    ['either', 10, undefined, false],
    ['total', 4, undefined, true],
  ] as const)('that ends by "%s" after %i rows of %i: %s', async (end, count, total, ended) => {
    const { list, asked } = listed({ end })
    void list.refresh()
    await asked[0]!.settle(rows(1, count), total)
    await turn()
    expect(list.finished.value).toBe(ended)
  })

  it('that ends by a total beside its wrapped rows', async () => {
    const { list, asked } = listed({ end: 'total' })
    void list.refresh()
    await asked[0]!.settle({ records: rows(1, 10), total: 10 } as never)
    await turn()
    expect(list.finished.value).toBe(true)
  })

  it('skips nothing after rows were removed', async () => {
    const { list, asked, ids } = listed()
    void list.refresh()
    await asked[0]!.settle(rows(1, 10))
    await turn()
    void list.more()
    await asked[1]!.settle(rows(11, 10))
    await turn()
    list.remove(3)
    list.remove(12)
    void list.more()
    // Two rows of the third page stand on the second now.
    expect(asked[2]!.page).toBe(2)
    await asked[2]!.settle(rows(13, 10))
    await turn()
    expect(ids().slice(-3)).toEqual([20, 21, 22])
    expect(new Set(ids()).size).toBe(ids().length)
    void list.more()
    expect(asked[3]!.page).toBe(3)
  })

  it('asks on when the last row shown goes while the server has more', async () => {
    const { list, asked, ids } = listed()
    void list.refresh()
    await asked[0]!.settle(rows(1, 10))
    await turn()
    for (const id of ids()) list.remove(id)
    expect(list.state.value).toBe('loading')
    expect(asked[1]!.page).toBe(1)
    await asked[1]!.settle(rows(11, 3))
    await turn()
    expect(ids()).toEqual([11, 12, 13])
    for (const id of ids()) list.remove(id)
    expect(list.state.value).toBe('empty')
    expect(asked).toHaveLength(2)
  })

  it('skips nothing after a row went while the next page was on its way', async () => {
    const { list, asked, ids } = listed()
    void list.refresh()
    await asked[0]!.settle(rows(1, 10))
    await turn()
    void list.more()
    list.remove(3)
    await asked[1]!.settle(rows(11, 10))
    await turn()
    void list.more()
    // Row 21 has moved up to the second page.
    expect(asked[2]!.page).toBe(2)
    await asked[2]!.settle(rows(12, 10))
    await turn()
    expect(ids().slice(-2)).toEqual([20, 21])
  })

  it('takes a new row at its end only when everything before it is there', async () => {
    const { list, asked, ids } = listed()
    void list.refresh()
    await asked[0]!.settle(rows(1, 10))
    await turn()
    list.append({ id: 12 })
    expect(ids()).toHaveLength(10)
    void list.more()
    await asked[1]!.settle(rows(11, 2))
    await turn()
    list.append({ id: '12' })
    list.append({ id: 13 })
    expect(ids().slice(-3)).toEqual([11, 12, 13])
  })

  it('shows a new row at once, and once when its page comes', async () => {
    const { list, asked, ids } = listed()
    void list.refresh()
    await asked[0]!.settle(rows(1, 10))
    await turn()
    list.appendEarly({ id: 12 })
    expect(ids().slice(-2)).toEqual([10, 12])
    void list.more()
    await asked[1]!.settle(rows(11, 2))
    await turn()
    expect(ids().slice(-3)).toEqual([10, 12, 11])
  })

  it('shows a row once that comes again because others were written before it', async () => {
    const { list, asked, ids } = listed()
    void list.refresh()
    await asked[0]!.settle(rows(1, 10))
    await turn()
    void list.more()
    await asked[1]!.settle(rows(9, 10))
    await turn()
    expect(ids()).toEqual(rows(1, 18).map(({ id }) => id))
  })

  it('finds rows by ids of either kind', async () => {
    const { list, asked, ids } = listed()
    void list.refresh()
    await asked[0]!.settle([{ id: 7 }, { id: '8' }])
    await turn()
    list.change('7', { name: 'seven' })
    list.remove(8)
    expect(list.find('7')?.name).toBe('seven')
    expect(ids()).toEqual([7])
  })

  it('finds rows without an id by the key that it is given', async () => {
    const list = usePagedList<{ userId: number }>({
      load: async () => ({ code: 200, success: true, message: '', data: [{ userId: 7 }, { userId: 8 }] }),
      keyOf: (member) => member.userId,
    })
    await list.refresh()
    list.remove('7')
    expect(list.rows.value).toEqual([{ userId: 8 }])
  })
})
