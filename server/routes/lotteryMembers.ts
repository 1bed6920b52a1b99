import type { LotteryMember } from '../../src/api/lotteryMembers'
import { lotteryState } from '../../src/utils/codes'
import { findGiveaway, memberOf, membersOf } from '../account/giveaways'
import { ok, refuse, route, signedIn } from '../core'
import { lotteryMembers } from '../world/lotteries'
import { people } from '../world/people'

route('lotteryMembers/list', signedIn, (call) => {
  const { db, body } = call
  const members = membersOf(db, findGiveaway(call, body.lotteryId).id)
  const isAsked = (status: number) => body.status === undefined || Number(body.status) === status
  return ok<LotteryMember[]>(
    members
      .filter(({ status }) => isAsked(status))
      .map(({ userId, status }) => {
        const person = db(people).find(userId)
        return { userId, status, userName: person?.name ?? '', userProfile: person?.profilePictureUrl ?? '' }
      }),
  )
})

route('lotteryMembers/cancelJoin/:id', signedIn, (call) => {
  const giveaway = findGiveaway(call, call.params.id)
  if (giveaway.status !== lotteryState.open) return refuse('抽奖已结束')
  const member = memberOf(call.db, giveaway.id, call.user.id)
  if (member) call.db(lotteryMembers).remove(member.id)
  return ok()
})
