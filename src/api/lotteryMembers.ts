import type { Id } from '@/utils/sameId'
import { post } from './client'

/** `status` 2 lists the winners only. */
export const listLotteryMembers = (query: { lotteryId: Id; status?: 2 }) =>
  post<unknown[]>('lotteryMembers/list', query)
