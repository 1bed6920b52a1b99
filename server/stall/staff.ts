import { staffOf, type Admin } from '../commerce/staff'
import { table, type Db } from '../core'
import { personNamed } from '../world/people'
import { isDraft } from './stallForm'
import { stallNamed, stalls, type StallRow } from './stalls'

interface StallAdminRow extends Admin {
  id: number
  stallId: number
}

const admins: Record<string, Record<string, number[]>> = {
  林小满的抽屉: { 阿澈: [1, 2] },
  小熊掌柜的小摊: { 林小满: [1], 阿树: [2], 阿澈: [2] },
  '云朵贩卖机｜原创贴纸': { 阿澈: [2] },
}

export const stallAdmins = table<StallAdminRow>('stallAdmins', ({ db }) =>
  Object.entries(admins).flatMap(([title, people]) =>
    Object.entries(people).map(([name, auths]) => ({
      stallId: stallNamed(db, title).id,
      userId: personNamed(db, name).id,
      auths,
    })),
  ),
)

export const adminsOf = (db: Db, stallId: number) => db(stallAdmins).filter((row) => row.stallId === stallId)

export const {
  find: findStall,
  roleIn,
  has: hasRight,
  sellersOf,
  shopFor: stallFor,
  shopToEdit: stallToEdit,
  helpedBy: helpedStall,
  newAdmin,
} = staffOf<StallRow>({
  shops: stalls,
  adminsOf,
  isDraft,
  missing: '摊位不存在',
  owner: '摊主',
  tooMany: '管理员已达上限',
})
