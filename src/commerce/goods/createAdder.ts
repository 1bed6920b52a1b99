import type { Id } from '@/utils/sameId'
import { eachTapOnce } from '@/utils/sendOnce'

interface GrowingList<Row> {
  rows: { readonly value: readonly Row[] }
  finished: { readonly value: boolean }
  renew: () => Promise<boolean>
  rest: () => Promise<void>
}

/**
 * Makes something at the end of a list: where its answer gets lost, the list tells. That has to be read to its end first,
 * or old rows would pass for new ones. `name` as for `eachTapOnce`.
 */
export function createAdder<Row extends { id: Id }>() {
  const once = eachTapOnce<Row>()
  /** Known since a tap that nobody could look after: they aren't what the next one looks for. */
  const made = new Set<string>()

  return async ({ rows, finished, renew, rest }: GrowingList<Row>, make: () => Promise<Row>, name = '') => {
    const readAll = async () => {
      await rest()
      if (!finished.value) throw new Error('The list did not come')
    }
    // Whoever taps again although it shows wants another one.
    for (const { id } of rows.value) made.add(String(id))
    await readAll()
    const known = new Set(rows.value.map(({ id }) => String(id)))
    const find = async () => {
      if (!(await renew())) throw new Error('The list did not come')
      await readAll()
      return rows.value.find(({ id }) => !known.has(String(id)) && !made.has(String(id)))
    }
    const row = await once(make, find, name)
    made.add(String(row.id))
    return row
  }
}
