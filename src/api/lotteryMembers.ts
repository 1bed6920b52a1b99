import type { Id } from '@/utils/sameId'
import { post } from './client'

/** Somebody who takes part in a giveaway. */
export interface LotteryMember {
  userId: Id
  userName: string
  userProfile: string
  /** 2: won. */
  status: number
}

/** `status` 2 lists the winners only. */
export const listLotteryMembers = (query: { lotteryId: Id; status?: number }) =>
  post<LotteryMember[]>('lotteryMembers/list', query)
export const cancelJoinLotteryMembers = (lotteryId: Id) => post('lotteryMembers/cancelJoin', undefined, [lotteryId])
