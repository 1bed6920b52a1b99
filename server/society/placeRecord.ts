import type { Place } from '../../src/api/place'
import { sameId } from '../core'
import type { Town } from '../core'
import { articles } from '../posts/articles'
import { sizeOf } from '../world/crowds'
import type { Person } from '../world/people'
import { tagsOf } from '../world/tags'
import { findPlace, membersIn, type PlaceKind } from './placeKinds'
import type { PlaceRow } from './places'

/** Likes and collects of all posts in a place. */
export const likesOf = ({ db }: Pick<Town, 'db'>, { originType }: PlaceKind, placeId: number) =>
  db(articles)
    .filter((post) => post.originType === originType && sameId(post.originId, placeId))
    .reduce((sum, post) => sum + sizeOf(post.likes) + sizeOf(post.collects), 0)

/** A society or a circle as this reader gets it. */
export function placeRecord(town: Town, kind: PlaceKind, row: PlaceRow, reader: Person | undefined): Place {
  const place = findPlace(town, kind, row.id)
  const members = membersIn(town.db, kind, place.id)
  const likes = likesOf(town, kind, place.id)
  return {
    id: place.id,
    name: place.name,
    profileImageUrl: place.picture,
    backgroundImageUrl: place.background,
    introduce: place.introduction,
    tags: tagsOf(town.db, place.tagIds),
    members: members.length,
    hotNum: likes + members.length * 10,
    totalNum: likes,
    checkStatus: place.checkStatus,
    userRole: members.find((row) => row.userId === reader?.id)?.role,
  }
}
