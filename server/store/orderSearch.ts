import { lookingFor, type Db } from '../core'
import { people } from '../world/people'
import type { StoreOrderRow } from './orders'

/** What a store's search looks through, by its `filterType`. */
const fields: Record<string, (db: Db, order: StoreOrderRow) => string> = {
  1: (_db, { orderNo }) => orderNo,
  2: (_db, { receivePhone }) => receivePhone,
  3: (_db, { receivePerson }) => receivePerson,
  4: (_db, { receiveAddress, receiveAddressDetail }) => receiveAddress + receiveAddressDetail,
  5: (db, { userId }) => db(people).find(userId)?.name ?? '',
  6: (_db, { remark }) => remark,
  7: (_db, { marks }) => marks.map(({ content }) => content).join('\n'),
}

export function isWanted(db: Db, order: StoreOrderRow, { filterType, filterWord }: Record<string, unknown>) {
  const read = fields[String(filterType)]
  return !read || lookingFor(filterWord)(read(db, order))
}
