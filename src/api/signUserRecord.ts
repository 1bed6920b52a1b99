import type { Id } from '@/utils/sameId'
import { post } from './client'

/** The user's current month. */
export interface SignUserRecord {
  /** Today is signed. */
  isSign: boolean
  continuousDays: number | null
  /** A letter a day from the 1st on: "1" signed, "0" not. */
  signDay: string | null
}

export const getOneSignUserRecord = (signId: Id) =>
  post<SignUserRecord | null>('signUserRecord/getOne', undefined, [signId])
export const signSignUserRecord = (signId: Id) => post('signUserRecord/sign', { signId })
