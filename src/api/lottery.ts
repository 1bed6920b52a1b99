import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PageQuery } from './paging'

/** A giveaway. */
export interface Lottery {
  id: Id
  name: string
  /** Number of prizes. */
  quantity: number
  /** What joining takes: 0 like the post, 1 follow the author, 2 collect the post. */
  conditionList: number[]
  /** When the prizes are drawn, "YYYY-MM-DD HH:mm:ss". */
  endTime: string
  /** A value of the code table `LotteryStatus`. */
  status: number
  /** What the signed-in user has to do with it, a value of the code table `LotteryParticipateStatus`. */
  memberStatus: number
  joinNumbers: number
  /** The creator, with their picture. */
  userId: Id
  userName: string
  userProfile: string
  /** A post announces it already. */
  haveArticle: boolean
}

/** `selectType`: 0 created by the user, 1 joined, 2 won. */
export const listLottery = (query: PageQuery & { selectType: 0 | 1 | 2 }) => post<Lottery[]>('lottery/list', query)
export const getLotteryById = (id: Id) => post<Lottery>('lottery/getById', undefined, [id])
