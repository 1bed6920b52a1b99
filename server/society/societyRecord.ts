import type { Corporation } from '../../src/api/corporation'
import { articleOrigin } from '../../src/utils/codes'
import { sameId, type Db } from '../core'
import { articles } from '../posts/articles'
import { sizeOf } from '../world/crowds'
import type { Person } from '../world/people'
import { membersOf, ofUser, societyApplications, societyFollows, type SocietyRow } from './societies'
import { tags } from '../world/tags'

const applied = 1
const joined = 2
const approved = 2

/** The society as this reader gets it. */
export function societyRecord(db: Db, society: SocietyRow, reader: Person | undefined): Corporation {
  const members = membersOf(db, society.id)
  const role = members.find((row) => row.userId === reader?.id)?.role
  const byReader = ofUser(society.id, reader)
  const hasApplied = db(societyApplications).filter(byReader).length > 0
  const posts = db(articles).filter(
    (post) => post.originType === articleOrigin.society && sameId(post.originId, society.id),
  )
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
