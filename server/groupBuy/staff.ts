import { preemptionRole } from '../../src/utils/codes'
import { staffOf } from '../commerce/staff'
import { table, type Db } from '../core'
import { personNamed } from '../world/people'
import { groupBuyNamed, groupBuys, type GroupBuyRow } from './groupBuys'

/** An admin of a group-buy, or a member who may order first. */
interface GroupHelperRow {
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

export const {
  find: findGroupBuy,
  roleIn,
  has: hasRight,
  sellersOf,
  shopFor: groupBuyFor,
  shopToEdit: groupBuyToEdit,
  helpedBy: helpedGroupBuy,
  newAdmin,
} = staffOf<GroupBuyRow>({
  shops: groupBuys,
  adminsOf,
  isDraft: ({ published }) => !published,
  missing: '拼团不存在',
  owner: '团长',
  tooMany: '管理员数量不能超过3个',
})
