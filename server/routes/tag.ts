import type { Tag } from '../../src/api/tag'
import { groupBuyState } from '../../src/utils/codes'
import { anyone, ok, page, route, signedIn, text, type Town } from '../core'
import { searchable, tags, type TagRow } from '../world/tags'
import { articles } from '../posts/articles'
import { groupBuys } from '../groupBuy/groupBuys'
import { settleGroupBuy } from '../groupBuy/settleGroupBuy'
import { isOut } from '../posts/rules'

route('tag/select', anyone, ({ body, ...town }) => {
  const name = searchable(text(body.name, { name: '标签', least: 0, most: 50 }))
  const count = postCounts(town)
  const rows = town
    .db(tags)
    .filter((tag) => (!body.isDefault || tag.isDefault) && searchable(`#${tag.name}`).includes(name))
    .map((tag) => ({ id: tag.id, name: tag.name, count: count(tag) }))
    .sort((a, b) => b.count - a.count)
  return ok<Tag[]>(page(rows, body))
})

function postCounts(town: Town) {
  const counts = new Map<number, number>()
  for (const post of town.db(articles).filter((row) => isOut(town, row))) {
    for (const id of post.tagIds) counts.set(id, (counts.get(id) ?? 0) + 1)
  }
  return ({ id, others }: TagRow) => others + (counts.get(id) ?? 0)
}

/** Tags by which group-buys that take orders can be found. */
route('tag/selectForGroupon', anyone, ({ body, db, clock }) => {
  const used = db(groupBuys)
    .filter((row) => row.published && settleGroupBuy(row, clock.now()).status === groupBuyState.open)
    .flatMap(({ tagIds }) => tagIds)
  const count = (id: number) => used.filter((one) => one === id).length
  const rows = db(tags).filter(({ id }) => used.includes(id))
  rows.sort((a, b) => count(b.id) - count(a.id))
  return ok<Tag[]>(page(rows, body).map(({ id, name }) => ({ id, name })))
})

route('tag/add', signedIn, ({ body, db }) => {
  const name = text(body.name, { name: '标签', most: 20 })
  const known = db(tags).filter((tag) => tag.name === name)[0]
  const tag = known ?? db(tags).add({ name, isDefault: false, others: 0 })
  return ok<Tag>({ id: tag.id, name: tag.name })
})
