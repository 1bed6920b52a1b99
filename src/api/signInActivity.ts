import type { Id } from '@/utils/sameId'
import { post } from './client'

/** The check-in that runs at present; its id goes with every other call. */
export interface SignIn {
  id: Id
  /** The rules, as HTML. */
  content: string
  /** What can be won, as HTML. */
  rewardUrl: string
}

export const getOneSignIn = () => post<SignIn | null>('signIn/getOne')
