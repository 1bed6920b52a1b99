import type { Id } from '@/utils/sameId'
import { post } from './client'

/** What a number of days in a row earns. */
export interface SignInReward {
  id: Id
  rewardCondition: number
  rewardName: string
  rewardPicUrl: string
  isGet: boolean
}

export const signSignInReward = (signId: Id) => post<SignInReward[]>('signInReward/sign', undefined, [signId])
