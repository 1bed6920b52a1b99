import type { GrouponAnswer, GrouponRow } from '../../src/api/groupon'
import { memberRole } from '../../src/utils/codes'
import { yuanText } from '../../src/utils/money'
import { giftTypeOf } from '../commerce/gifts'
import type { Town } from '../core'
import { dateTime } from '../core/time'
import { people, type Person } from '../world/people'
import { follows } from '../world/relations'
import { tagsOf } from '../world/tags'
import { groupCatalogue } from './catalogue'
import { collectOf } from './collects'
import type { GroupBuyRow } from './groupBuys'
import { roleIn } from './staff'
import { progressOf } from './progress'

const timeText = (moment: number | undefined) => (moment ? dateTime(moment) : null)

/** A group-buy in this reader's list. */
export function grouponRow(town: Town, row: GroupBuyRow, reader: Person | undefined): GrouponRow {
  const { db } = town
  const leader = db(people).find(row.ownerId)
  return {
    id: row.id,
    title: row.title,
    backgroundPictureUrl: row.files[0] ?? '',
    tagDtos: tagsOf(db, row.tagIds),
    purchasedQuantity: progressOf(town, row),
    endTime: timeText(row.endTime),
    status: row.status,
    ownerName: leader?.name ?? '',
    profilePictureUrl: leader?.profilePictureUrl ?? '',
    level: leader?.leaderLevel,
    role: roleIn(db, row, reader).role,
  }
}

/** All of it, as this reader gets it. */
export function grouponRecord(town: Town, row: GroupBuyRow, reader: Person | undefined): GrouponAnswer {
  const { db } = town
  const {
    files,
    tagIds: _tagIds,
    published: _published,
    progress: _progress,
    startTime,
    endTime: _endTime,
    stockpilePrice,
    ...fields
  } = row
  const { backgroundPictureUrl: _cover, ...listed } = grouponRow(town, row, reader)
  const { role, auths } = roleIn(db, row, reader)
  return {
    ...fields,
    ...listed,
    fileDtos: files.map((filePath) => ({ filePath })),
    startTime: timeText(startTime),
    stockpilePrice: stockpilePrice === undefined ? null : yuanText(stockpilePrice),
    giftType: giftTypeOf(db, groupCatalogue, row.id),
    isAttention: Boolean(reader && follows(db, reader.id, row.ownerId)),
    isCollect: Boolean(collectOf(db, row.id, reader)),
    // Where to send money is told to whoever has ordered, by a call of its own.
    ...(role === memberRole.member && { payTypeOne: undefined, payTypeTwo: undefined }),
    auths: auths.join(','),
  }
}
