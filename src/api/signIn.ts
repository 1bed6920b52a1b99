import { post } from './client'
import { quietly } from './quietly'

/** What every way to sign in answers. */
export interface LoginTokens {
  accessToken?: string
  refreshToken?: string
}

interface PhoneRecord {
  phone: string
  /** The area code without its plus sign. */
  phoneCode: string
}

export const sendVerificationCode = (phone: PhoneRecord) => post('user/sendVerificationCode', phone)

/** A number that nobody has signed in with yet becomes a new account. */
export const phoneLogin = (record: PhoneRecord & { verificationCode: string }) =>
  post<LoginTokens>('user/phoneLogin', record)

export const userLogin = (record: PhoneRecord & { password: string }) => post<LoginTokens>('user/userLogin', record)

/** `accessToken` is the carrier service's login token. */
export const oneKeyLogin = (accessToken: string) => post<LoginTokens>('user/oneKeyLogin', { accessToken })

export const wxOneKeyLogin = (record: { openId: string; accessToken: string }) =>
  post<LoginTokens>('user/wxOneKeyLogin', record)

export const sendBindPhoneVerificationCodeUser = (phone: string) =>
  post('user/sendBindPhoneVerificationCode', { phone })

/** The account goes on with new tokens. */
export const bindPhoneUser = (record: { phone: string; verificationCode: string }) =>
  post<LoginTokens>('user/bindPhone', record)

export const sendHeartbeat = () => quietly(() => post('user/userOnlineHeartbeat'))
