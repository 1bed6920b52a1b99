import { randomInt } from 'node:crypto'
import { lotteryCondition, lotteryPart, lotteryState } from '../../src/utils/codes'
import { notifyAbout } from '../chat/notifyAbout'
import type { ChatPlace } from '../chat/rules'
import { Refusal, type Db, type Town } from '../core'
import { announcementOf, maySee } from '../posts/rules'
import { lotteries, lotteryMembers, type LotteryRow } from '../world/lotteries'
import type { Person } from '../world/people'
import { follows } from '../world/relations'

export const membersOf = (db: Db, lotteryId: number) => db(lotteryMembers).filter((row) => row.lotteryId === lotteryId)

export const memberOf = (db: Db, lotteryId: number, userId: number) =>
  membersOf(db, lotteryId).find((row) => row.userId === userId)

/** Each participant has the same chance, and nobody two prizes. */
function draw(place: ChatPlace, giveaway: LotteryRow) {
  giveaway.status = lotteryState.drawn
  const left = membersOf(place.db, giveaway.id)
  for (const member of left) member.status = lotteryPart.lost
  const said = (whose: string) => `您${whose}的抽奖「${giveaway.name}」已开奖`
  for (const { userId } of left) {
    notifyAbout(place, 'giveaway', giveaway.id, { userId, side: 'member' }, said('参与'))
  }
  for (let prizes = giveaway.quantity; prizes > 0 && left.length; prizes--) {
    left.splice(randomInt(left.length), 1)[0]!.status = lotteryPart.won
  }
  notifyAbout(place, 'giveaway', giveaway.id, { userId: giveaway.userId, side: 'seller' }, said('发起'))
}

/**
 * All giveaways. No clock runs here: whoever asks first after a draw time, if only by being online, sees to the draw.
 * Its notices bear the draw time.
 */
export function giveawaysNow({ db, clock, push }: ChatPlace) {
  const all = db(lotteries)
  const due = all.filter(({ status, endTime }) => status === lotteryState.open && endTime <= clock.now())
  for (const row of due) draw({ db, push, clock: { now: () => row.endTime } }, row)
  return all
}

export function findGiveaway(place: ChatPlace, id: unknown) {
  const row = giveawaysNow(place).find(id)
  if (!row) throw new Refusal('抽送不存在')
  return row
}

/** Why somebody may not join yet; nothing when they may. What asks for a post that they can't see is not asked. */
export function conditionRefusal(town: Town, { id, userId, conditionList }: LotteryRow, user: Person) {
  const asks = (condition: number) => conditionList.includes(condition)
  if (asks(lotteryCondition.follow) && !follows(town.db, user.id, userId)) return '请先关注发起者'
  const post = announcementOf(town, id)
  if (!post || !maySee(town, post, user)) return undefined
  if (asks(lotteryCondition.like) && !post.likes.known.has(user.id)) return '请先点赞抽送动态'
  if (asks(lotteryCondition.collect) && !post.collects.known.has(user.id)) return '请先收藏抽送动态'
  return undefined
}
