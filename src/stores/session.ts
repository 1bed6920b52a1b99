import { readCodes } from '@/api/codes'
import { emitAppEvent } from '@/platform/events'
import { readStored, storage, writeFirst } from '@/platform/storage'
import { sameId, type Id } from '@/utils/sameId'

const accessTokenKey = 'token'
const refreshTokenKey = 'refreshToken'
const userInfoKey = 'userInfo'

// A renewed token or a sign-out must reach the disk whatever else waits to be written.
writeFirst(accessTokenKey, refreshTokenKey, userInfoKey)

/** The signed-in user as the server sends them. */
export interface UserInfo {
  id: Id
  name?: string
  phone?: string
  profilePictureUrl?: string
  /** The same, as some records have it. */
  avatar?: string
  backgroundPictureUrl?: string
  personDescribe?: string
  /** Where the user last was online, as a text. */
  ipAddress?: string
  gender?: number
  birthday?: string | number
  attentionCount?: number
  fansCount?: number
  likeAndCollectCount?: number
  certifyStatus?: number
  isRealName?: boolean | number
  /** Of age by the certificate that was checked. */
  adult?: boolean
  myInviteCode?: string
}

export const getAccessToken = () => storage.get<string>(accessTokenKey) ?? ''

export function setAccessToken(token: string) {
  storage.set(accessTokenKey, token)
  emitAppEvent('login')
}

let session = 0

/** Another number after each sign-out: tells what was begun in an earlier session from this one's. */
export const currentSession = () => session

export function removeAccessToken() {
  session++
  storage.remove(accessTokenKey)
  emitAppEvent('logout')
}

export const getRefreshToken = () => storage.get<string>(refreshTokenKey) ?? ''
export const setRefreshToken = (token: string) => storage.set(refreshTokenKey, token)
export const removeRefreshToken = () => storage.remove(refreshTokenKey)

export function getStoredUserInfo() {
  const record = storage.get<UserInfo>(userInfoKey)
  // An earlier version kept codes as the server wrote them, and the record is read again only now and then.
  readCodes(record)
  return record
}
export const saveStoredUserInfo = (record: UserInfo) => storage.set(userInfoKey, record)
export const removeStoredUserInfo = () => storage.remove(userInfoKey)

/** In a browser the tabs share one login: another tab may have renewed it, which makes this one's token worthless. */
export async function readRefreshTokenOfOtherTab() {
  const [token, user] = await Promise.all([readStored<string>(refreshTokenKey), readStored<UserInfo>(userInfoKey)])
  return token !== getRefreshToken() && sameId(user?.id, getStoredUserInfo()?.id) ? token : undefined
}
