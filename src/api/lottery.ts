import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PageQuery } from './paging'

/** What somebody offers as a prize. */
export interface LotteryForm {
  name: string
  /** Number of prizes. */
  quantity: number | string
  /** 0 nothing to touch, 1 sent by post. */
  type: number
  /** What joining takes: codes of `lotteryCondition`. */
  conditionList: number[]
  /** When the prizes are drawn, "YYYY-MM-DD HH:00:00". */
  endTime: string
  /** Sent along: the terms are agreed to. */
  agree?: boolean
}

/** A giveaway. */
export interface Lottery extends LotteryForm {
  id: Id
  /** A value of the code table `LotteryStatus`. */
  status: number
  /** What the signed-in user has to do with it, a value of the code table `LotteryParticipateStatus`; its creator has none. */
  memberStatus?: number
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
export const createLottery = (form: LotteryForm) => post('lottery/create', form)
export const joinLottery = (id: Id) => post('lottery/join', undefined, [id])
export const cancelLottery = (id: Id) => post('lottery/cancel', undefined, [id])
export const deleteLottery = (id: Id) => post('lottery/delete', undefined, [id])
