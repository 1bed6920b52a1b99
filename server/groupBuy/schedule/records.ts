import type { SortChartOperateRecord } from '../../../src/api/grouponSortChartOperateRecord'
import type { CodeOf, scheduleDeed } from '../../../src/utils/codes'
import { table, type Db, type Town } from '../../core'
import { dateTime } from '../../core/time'
import { people, type Person } from '../../world/people'
import { groupCatalogue } from '../catalogue'
import { groupGoods } from '../goods'
import { groupBuyNamed } from '../groupBuys'
import { findGroupBuy, roleIn } from '../staff'
import { boxedGroupBuy } from '../sampleBoxes'

/** What was done to a schedule, with the names that held then. */
interface ScheduleRecordRow extends Omit<SortChartOperateRecord, 'id' | 'operateTime'> {
  id: number
  grouponId: number
  time: number
}

/** Every kind of deed, also those that only older apps know. */
const kinds = 13
const hour = 3600_000

export const scheduleRecords = table<ScheduleRecordRow>(
  'scheduleRecords',
  ({ db, now }) => {
    const { id: grouponId } = groupBuyNamed(db, boxedGroupBuy)
    return Array.from({ length: 45 }, (_, at) => ({
      grouponId,
      operateType: at % kinds,
      time: now - (at + 1) * hour,
      operateUserRole: at % 3,
      operateUserName: ['蓝莓松饼', '小明明', '阿圆'][at % 3]!,
      userName: ['林小满', '小鹿', '木木不困'][at % 3]!,
      goodsName: ['徽章', '立牌'][at % 2]!,
      typeName: '闪卡盒',
      transferUserName: '七七同学',
      quantity: at % 4,
      originLocation: (at % 5) + 2,
      currLocation: (at % 5) + 1,
    }))
  },
  { firstId: 330_001 },
)

interface Deed {
  type: CodeOf<typeof scheduleDeed>
  grouponId: number
  typeId?: number
  /** Whose set, or whose order. */
  memberId?: number
  goodsId?: number
  orderId?: number
  more?: Pick<SortChartOperateRecord, 'quantity' | 'originLocation' | 'currLocation' | 'transferUserName' | 'serialNo'>
}

const nameOf = (db: Db, userId: number | undefined) => db(people).find(userId)?.name

export function note({ db, clock }: Town, by: Person, { type, grouponId, typeId, memberId, goodsId, ...deed }: Deed) {
  const goods = db(groupGoods).find(goodsId)
  db(scheduleRecords).add({
    grouponId,
    goodsId,
    orderId: deed.orderId,
    operateType: type,
    time: clock.now(),
    operateUserRole: roleIn(db, findGroupBuy(db, grouponId), by).role,
    operateUserName: by.name,
    userName: nameOf(db, memberId),
    goodsName: goods?.name,
    typeName: db(groupCatalogue.categories).find(typeId ?? goods?.categoryId)?.name,
    ...deed.more,
  })
}

/** The newest first. */
export const recordsOf = (db: Db, grouponId: number): SortChartOperateRecord[] =>
  db(scheduleRecords)
    .filter((row) => row.grouponId === grouponId)
    .sort((a, b) => b.time - a.time || b.id - a.id)
    .map(({ time, ...record }) => ({ ...record, operateTime: dateTime(time) }))
