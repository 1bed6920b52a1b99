import type { Id } from '@/utils/sameId'
import { post } from './client'

/** A task that earns a card with which a missed day is made up. */
export interface SignInCard {
  id: Id
  /** So many posts that enough people liked. */
  signCondition: number
  isGet: boolean
}

export const signSignInCard = (signId: Id) => post<SignInCard[]>('signInCard/sign', undefined, [signId])
