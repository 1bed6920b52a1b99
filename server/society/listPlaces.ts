import { placeReview } from '../../src/utils/codes'
import { page, sameId, text, lookingFor, type Call, type Id } from '../core'
import type { PlaceKind } from './placeKinds'
import { likesOf } from './placeRecord'
import { settlePlace } from './places'

/** Approved places of a kind or by a keyword, the most popular first. */
export function listedPlaces(call: Call, kind: PlaceKind) {
  const { db, clock, body } = call
  const isNamed = lookingFor(text(body.keyword, { name: '关键词', least: 0, most: 100 }))
  const tagIds = Array.isArray(body.tagIds) ? (body.tagIds as Id[]) : []
  const rows = db(kind.places)
    .all()
    .map((row) => settlePlace(row, clock.now()))
    .filter((row) => row.checkStatus === placeReview.approved && isNamed(row.name))
    .filter((row) => !tagIds.length || row.tagIds.some((id) => tagIds.some((wanted) => sameId(id, wanted))))
  const heat = new Map(rows.map((row) => [row, likesOf(call, kind, row.id)]))
  return page(
    rows.sort((a, b) => heat.get(b)! - heat.get(a)!),
    body,
  )
}
