import { articleOrigin } from '../../src/utils/codes'
import { Refusal, sameId, type Db, type Id } from '../core'
import type { Table } from '../core/table'
import { circleMembers, circles } from './circles'
import { belongs, type Member } from './members'
import { settlePlace, type PlaceRow } from './places'
import { societies, societyMembers } from './societies'

/** Where societies and circles differ: everything else is done to both alike. */
export interface PlaceKind {
  originType: (typeof articleOrigin)['society' | 'circle']
  noun: string
  /** How calls name the place. */
  idField: 'corporationId' | 'circleId'
  places: Table<PlaceRow>
  members: Table<Member>
  /** What was approved goes back to the review when it is changed. */
  reviewsChanges: boolean
}

export const society: PlaceKind = {
  originType: articleOrigin.society,
  noun: '社团',
  idField: 'corporationId',
  places: societies,
  members: societyMembers,
  reviewsChanges: true,
}

export const circle: PlaceKind = {
  originType: articleOrigin.circle,
  noun: '圈子',
  idField: 'circleId',
  places: circles,
  members: circleMembers,
  reviewsChanges: false,
}

export const kindOf = (originType: unknown) => [society, circle].find((kind) => kind.originType === originType)

export function findPlace({ db, clock }: { db: Db; clock: { now(): number } }, kind: PlaceKind, id: unknown) {
  const place = db(kind.places).find(id)
  if (!place) throw new Refusal(`${kind.noun}不存在`)
  return settlePlace(place, clock.now())
}

/** Also whoever is on the blacklist, or left while muted. */
export const knownIn = (db: Db, kind: PlaceKind, placeId: unknown) =>
  db(kind.members).filter((row) => sameId(row.placeId, placeId as Id))

export const membersIn = (db: Db, kind: PlaceKind, placeId: unknown) => knownIn(db, kind, placeId).filter(belongs)
