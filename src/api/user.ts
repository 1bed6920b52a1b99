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

/** Somebody else, and how they and the signed-in user stand to each other. */
export interface OtherUser extends UserInfo {
  operateAttention?: boolean
  operateBlack?: boolean
  /** They have blocked the signed-in user. */
  userBlack?: boolean
}

export const fetchUserInfo = () => post<UserInfo>('user/getUserInfo')
export const getOtherUserInfo = (userId: Id) => post<OtherUser>('user/getOtherUserInfo', undefined, [userId])
export const logoutUser = (tokens: { refreshToken: string; accessToken: string }) => post('user/logout', tokens)
/** The code goes to the signed-in user's own phone. */
export const sendChangeInfoVerificationCode = () => post('user/sendChangeInfoVerificationCode')
export const selectUsersByKeywords = (query: PageQuery & { keywords: string }) =>
  post<UserRow[]>('user/selectUsersByKeywords', query)
export const updateUserInfo = (record: UserInfo) => post('user/updateUserInfo', record)
/** The code is the same for ever, however often it is asked for. */
export const generateInviteCodeUser = () => post<string>('user/generateInviteCode')
export const fillInInviteCodeUser = (inviteCode: string) => post('user/fillInInviteCode', { inviteCode })
/** True data when the code is the one that was sent to the user's own phone. */
export const validateChangeInfoCodeUser = (verificationCode: string) =>
  post<boolean>('user/validateChangeInfoCode', { verificationCode })
export const sendChangePhoneVerificationCodeUser = (phone: { phone: string; phoneCode: string }) =>
  post('user/sendChangePhoneVerificationCode', phone)
export const changePhoneUser = (record: { phone: string; phoneCode: string; verificationCode: string }) =>
  post('user/changePhone', record)
export const updatePasswordUser = (record: { password: string; verificationCode: string }) =>
  post('user/updatePassword', record)
