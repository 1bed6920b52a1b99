import type { Corporation } from '../../src/api/corporation'
import { Refusal, sameId, type Db } from '../core'
import { belongs } from '../posts/rules'
import { articles } from '../posts/articles'
import { sizeOf } from '../world/crowds'
import type { Person } from '../world/people'
import { societies, societyApplications, societyFollows, societyMembers, type SocietyRow } from './societies'
import { tags } from '../world/tags'

/** Finds what a user has to do with a society among rows that name both. */
export const ofUser = (societyId: number, user: Person | undefined) => (row: { societyId: number; userId: number }) =>
  row.societyId === societyId && row.userId === user?.id

const applied = 1
const joined = 2
const approved = 2

export const membersOf = (db: Db, societyId: number) =>
  db(societyMembers).filter((row) => row.placeId === societyId && belongs(row))

export const membership = (db: Db, user: Person | undefined) =>
  db(societyMembers).filter((row) => row.userId === user?.id && belongs(row))[0]

export function societyNamed(db: Db, id: unknown): SocietyRow {
  const society = db(societies).find(id as number)
  if (!society) throw new Refusal('社团不存在')
  return society
}

/** The society as this reader gets it. */
export function corporationFor(db: Db, society: SocietyRow, reader: Person | undefined): Corporation {
  const members = membersOf(db, society.id)
  const role = members.find((row) => row.userId === reader?.id)?.role
  const byReader = ofUser(society.id, reader)
  const hasApplied = db(societyApplications).filter(byReader).length > 0
  const posts = db(articles).filter((post) => post.originType === 1 && sameId(post.originId, society.id))
  const likes = posts.reduce((sum, post) => sum + sizeOf(post.likes) + sizeOf(post.collects), 0)
  return {
    id: society.id,
    name: society.name,
    profileImageUrl: society.picture,
    backgroundImageUrl: society.picture,
    introduce: society.introduction,
    tags: society.tags.map((name, index) => db(tags).filter((tag) => tag.name === name)[0] ?? { id: -index - 1, name }),
    joinMethod: society.question ? 1 : 0,
    joinQuestion: society.question ?? '',
    members: members.length,
    hotNum: likes + members.length * 10,
    totalNum: likes,
    checkStatus: approved,
    userRole: role,
    joined: role !== undefined ? joined : hasApplied ? applied : 0,
    attention: db(societyFollows).filter(byReader).length ? 1 : 0,
  }
}
