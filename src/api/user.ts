import type { UserInfo } from '@/stores/session'
import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PageQuery } from './paging'

/** A user as the search finds them, with what the signed-in user did: follow, block. */
export interface UserRow {
  id: Id
  name: string
  profilePictureUrl: string
  operateAttention: boolean
  operateBlack: boolean
}

export const fetchUserInfo = () => post<UserInfo>('user/getUserInfo')
export const getOtherUserInfo = (userId: Id) =>
  post<UserInfo & Partial<UserRow>>('user/getOtherUserInfo', undefined, [userId])
export const logoutUser = (tokens: { refreshToken: string; accessToken: string }) => post('user/logout', tokens)
/** The code goes to the signed-in user's own phone. */
export const sendChangeInfoVerificationCode = () => post('user/sendChangeInfoVerificationCode')
export const selectUsersByKeywords = (query: PageQuery & { keywords: string }) =>
  post<UserRow[]>('user/selectUsersByKeywords', query)
