/*
 * Lets a user claim the prize of a streak and lists the claims made. `claimReward` brings together
 * the activity's stage, the user's streak and one of the user's own addresses, and adds a row only
 * when each check has passed. `claimRecords` joins those rows with the stages again for the
 * prize's name and picture.
 */
import type { SignGetRewardRecord } from '../../src/api/signGetRewardRecord'
import { addressCopy, type AddressCopy } from '../../src/utils/addressCopy'
import { Refusal, table, type Town } from '../core'
import { dateTime, readDateTime } from '../core/time'
import { personNamed, type Person } from '../world/people'
import { addressesOf, ownAddress } from './addresses'
import { checkInActivities, findActivity } from './checkInActivity'
import { monthOf, streakOf } from './checkIns'

/**
 * The address fields stand in the claim itself instead of an address id, so a claim can be read
 * without looking its address up.
 */
interface ClaimRow extends AddressCopy {
  id: number
  userId: number
  stageId: number
  /** "2026-12": each month's streak earns its own rewards. */
  month: string
  /** A value of the code table `PrizeLogisticsStatus`. */
  status: number
  /**
   * Missing while a claim waits; `claimReward` adds none.
   */
  parcel?: Pick<SignGetRewardRecord, 'logisticsNo' | 'logisticsCompany' | 'logisticsInfoDto'>
}

const waiting = 0
const shipped = 1
const hour = 3600_000

export const rewardClaims = table<ClaimRow>('rewardClaims', ({ db, now }) => {
  const owner = personNamed(db, '林小满')
  const thisMonth = dateTime(now).slice(0, 7)
  // One hour before the month begins lies in the month before, whatever its length: from "2026-12"
  // it is 23:00 on 30 November, hence "2026-11". January leads to December of the previous year.
  const lastMonth = dateTime(readDateTime(`${thisMonth}-01 00:00:00`)! - hour).slice(0, 7)
  const claimed = { userId: owner.id, ...addressCopy(addressesOf(db, owner)[0]!) }
  return [
    {
      ...claimed,
      stageId: 2,
      month: lastMonth,
      status: shipped,
      parcel: {
        logisticsNo: 'BG202611280016',
        logisticsCompany: '白鸽速运',
        logisticsInfoDto: [
          { time: dateTime(now - 3 * hour), context: '【上海市】快件已到达徐汇营业点，正在安排派送' },
          { time: dateTime(now - 26 * hour), context: '【杭州市】快件已从杭州转运中心发出' },
        ],
      },
    },
    { ...claimed, stageId: 1, month: thisMonth, status: waiting },
  ]
})

const claimsOf = ({ db }: Pick<Town, 'db'>, { id }: Person) => db(rewardClaims).filter(({ userId }) => userId === id)

/**
 * The month is part of the comparison, so a stage claimed in November is open again in December.
 */
export const hasClaimed = (town: Town, user: Person, stageId: number) =>
  claimsOf(town, user).some((claim) => claim.stageId === stageId && claim.month === monthOf(town))

export function claimReward(town: Town, user: Person, body: Record<string, unknown>) {
  const stage = findActivity(town.db, body.signId).stages.find(({ id }) => id === Number(body.rewardId))
  if (!stage) throw new Refusal('奖品不存在')
  if (hasClaimed(town, user, stage.id)) throw new Refusal('您已领取过该奖励')
  // The streak starts anew with each month, so a stage of 25 days can't be reached before the
  // 25th.
  if (streakOf(town, user) < stage.days) throw new Refusal('未达到领取要求')
  // Throws for an address that isn't the user's, and so has to come before the row is added.
  const address = addressCopy(ownAddress(town.db, user, body.addressId))
  town.db(rewardClaims).add({ userId: user.id, stageId: stage.id, month: monthOf(town), status: waiting, ...address })
}

/** Newest first. */
export function claimRecords(town: Town, user: Person): SignGetRewardRecord[] {
  // Gathers the stages of all activities, not just the current one, so that claims from another
  // activity find their prize too.
  const stages = town
    .db(checkInActivities)
    .all()
    .flatMap((activity) => activity.stages)
  return claimsOf(town, user)
    .reverse()
    .map(({ id, stageId, status, parcel }) => {
      // A claim whose stage no longer exists stays in the list, with an empty name and picture.
      const stage = stages.find((one) => one.id === stageId)
      return {
        id,
        status,
        rewardName: stage?.name ?? '',
        rewardPicUrl: stage?.picture ?? '',
        ...(parcel ?? { logisticsNo: null, logisticsCompany: null, logisticsInfoDto: [] }),
      }
    })
}
