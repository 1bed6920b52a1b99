import { quietly } from '@/api/quietly'
import type { ApiResponse } from '@/api/request'
import { eachOf } from '@/utils/eachOf'
import type { Id } from '@/utils/sameId'

/** Where orders show, page by page. */
export interface OrderPages<Order> {
  list: { rows: { readonly value: readonly Order[] } }
  pageSize: number
  readPage: (page: number) => Promise<ApiResponse<Order[]>>
}

const readsAtOnce = 6
/** From so many on they are read by their pages. */
const many = 20

/** Orders as they are by now, by their ids: null where there is none any more. It rejects where one can't be read. */
export async function readOrders<Order extends { id: Id }>(
  ids: readonly Id[],
  read: (id: Id) => Promise<ApiResponse<Order | null>>,
  pages?: OrderPages<Order>,
) {
  const found = new Map<string, Order | null>()
  if (!pages || ids.length < many) {
    await eachOf([...ids], readsAtOnce, async (id) => void found.set(String(id), (await read(id)).data))
    return found
  }

  // Among so many answers one gets lost now and then.
  const readAll = <Item>(items: Iterable<Item>, readOne: (item: Item) => Promise<unknown>) =>
    eachOf([...items], readsAtOnce, async (item) => {
      await quietly(() => readOne(item)).catch(() => readOne(item))
    })

  const { list, pageSize, readPage } = pages
  const wanted = new Set(ids.map(String))
  const places = list.rows.value.flatMap(({ id }, at) => (wanted.has(String(id)) ? [at] : []))
  await readAll(new Set(places.map((at) => Math.floor(at / pageSize) + 1)), async (page) => {
    for (const order of (await readPage(page)).data ?? []) found.set(String(order.id), order)
  })
  // It may only have moved to another page or tab.
  const elsewhere = ids.filter((id) => !found.has(String(id)))
  await readAll(elsewhere, async (id) => found.set(String(id), (await read(id)).data))
  return found
}
