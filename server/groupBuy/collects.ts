import { table, type Db } from '../core'
import { personNamed, type Person } from '../world/people'
import { groupBuyNamed } from './groupBuys'

/** A group-buy that somebody keeps to find it again. */
interface GroupCollectRow {
  id: number
  grouponId: number
  userId: number
}

/** 林小满's, one of each state. */
const kept = [
  '冬日围巾立牌（人数不足）',
  '月海徽章补款专用',
  '星海第二弹（已截团）',
  '星海第四弹，先看柄图',
  '双人立牌，找另一半',
  '夏日祭浴衣立牌',
]

export const groupCollects = table<GroupCollectRow>('groupCollects', ({ db }) =>
  kept.map((title) => ({ grouponId: groupBuyNamed(db, title).id, userId: personNamed(db, '林小满').id })),
)

export const collectOf = (db: Db, grouponId: number, user: Person | undefined) =>
  db(groupCollects).filter((row) => row.grouponId === grouponId && row.userId === user?.id)[0]
