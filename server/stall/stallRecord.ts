import type { Booth, BoothRow } from '../../src/api/booth'
import { memberRole, stallKind } from '../../src/utils/codes'
import { giftTypeOf } from '../commerce/gifts'
import type { Town } from '../core'
import { sizeOf } from '../world/crowds'
import { people, type Person } from '../world/people'
import { follows } from '../world/relations'
import { tagsOf } from '../world/tags'
import { stallCatalogue } from './catalogue'
import { favouriteOf } from './favourites'
import { firstInLine, highestNumber } from './queue'
import { roleIn } from './staff'
import type { StallRow } from './stalls'
import { ownTicket } from './tickets'

/** All of a stall, as this reader gets it. Lists and pages call the tags differently. */
export function stallRecord(town: Town, stall: StallRow, reader: Person | undefined): Booth {
  const { db } = town
  const { files, tagIds, likes, time: _time, statusSince: _statusSince, ...fields } = stall
  const owner = db(people).find(stall.ownerId)
  const tags = tagsOf(db, tagIds)
  const { role, auths } = roleIn(db, stall, reader)
  return {
    ...fields,
    content: stall.notice.split('\n')[0] ?? '',
    fileDto: files.map((filePath) => ({ filePath })),
    tagDto: tags,
    tagDtos: tags,
    giftType: giftTypeOf(db, stallCatalogue, stall.id),
    ownerName: owner?.name ?? '',
    ownerProfile: owner?.profilePictureUrl ?? '',
    likeNum: sizeOf(likes),
    isLiked: likes.known.has(reader?.id ?? 0),
    isAttentionBoothOwner: Boolean(reader && follows(db, reader.id, stall.ownerId)),
    isAttentionBooth: Boolean(favouriteOf(db, stall.id, reader)),
    // Where to send money is told to whoever has ordered, by a call of its own.
    ...(role === memberRole.member && { payTypeOne: undefined, payTypeTwo: undefined }),
    role,
    auths: auths.join(','),
    ...(stall.type === stallKind.queue && {
      currSerialNo: firstInLine(town, stall)?.serialNo ?? null,
      maxQueueNum: highestNumber(db, stall.id) || null,
      mySerialNo: ownTicket(db, stall.id, reader?.id)?.serialNo ?? null,
    }),
  }
}

/** A stall in a list. */
export const stallRow = (town: Town, stall: StallRow, reader: Person | undefined): BoothRow => ({
  ...stallRecord(town, stall, reader),
  backgroundFile: stall.files[0] ?? '',
})
