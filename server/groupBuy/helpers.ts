import { GroupAdminPermission, memberRole, preemptionRole } from '../../src/utils/codes'
import { Refusal, table, type Db } from '../core'
import { noRight } from '../commerce/catalogue'
import { personNamed, type Person } from '../world/people'
import { groupBuyNamed, groupBuys, type GroupBuyRow } from './groupBuys'

/** An admin of a group-buy, or a member who may order first. */
export interface GroupHelperRow {
  id: number
  grouponId: number
  userId: number
  /** A value of `preemptionRole`. */
  role: number
  /** Values of `GroupAdminPermission`. */
  auths: number[]
}

/** 团长阿柚's own people. */
const team = { 小明明: [0, 1, 2], 阿圆: [2], 七七同学: [] }

const admins: Record<string, Record<string, number[]>> = {
  星海第三弹徽章拼团: team,
  月海挂件拼团: team,
  整箱闪卡分盒: { 小明明: [0, 1, 2], 七七同学: [1] },
}

export const groupHelpers = table<GroupHelperRow>('groupHelpers', ({ db }) =>
  Object.entries(admins).flatMap(([title, people]) =>
    Object.entries(people).map(([name, auths]) => ({
      grouponId: groupBuyNamed(db, title).id,
      userId: personNamed(db, name).id,
      role: preemptionRole.admin,
      auths,
    })),
  ),
)

export const adminsOf = (db: Db, grouponId: number) =>
  db(groupHelpers).filter((row) => row.grouponId === grouponId && row.role === preemptionRole.admin)

const everyRight = Object.values(GroupAdminPermission)

/** What somebody is to a group-buy, and what they may do there. */
export function roleIn(db: Db, groupBuy: GroupBuyRow, user: Person | undefined) {
  if (groupBuy.ownerId === user?.id) return { role: memberRole.owner, auths: everyRight }
  const admin = adminsOf(db, groupBuy.id).find((row) => row.userId === user?.id)
  return admin ? { role: memberRole.helper, auths: admin.auths } : { role: memberRole.member, auths: [] }
}

export function findGroupBuy(db: Db, id: unknown) {
  const groupBuy = db(groupBuys).find(id)
  if (!groupBuy) throw new Refusal('拼团不存在')
  return groupBuy
}

/** A group-buy that the caller may change in this way; without a right to name, only its leader may. */
export function groupBuyFor({ db, user }: { db: Db; user: Person }, id: unknown, right?: number) {
  const groupBuy = findGroupBuy(db, id)
  const { role, auths } = roleIn(db, groupBuy, user)
  const may = right === undefined ? role === memberRole.owner : auths.some((one) => one === right)
  if (!may) throw new Refusal(noRight)
  return groupBuy
}
