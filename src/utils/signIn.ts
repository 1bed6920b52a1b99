import { isSignInPage } from '@/api/expiredLogin'
import { quietly } from '@/api/quietly'
import { mayBeDone } from '@/api/reasonText'
import { keepsSession, renewLogin } from '@/api/renewal'
import { request } from '@/api/request'
import { bindPhoneUser, type LoginTokens } from '@/api/signIn'
import { fetchUserInfo, logoutUser } from '@/api/user'
import { homePage, pages, phoneSignInPage } from '@/pages'
import { onAppEvent } from '@/platform/events'
import { toast, toastSuccess } from '@/platform/messages'
import {
  addressBelow,
  getCurrentPagePath,
  goBack,
  pagePath,
  relaunch,
  replacePage,
  type PageAddress,
} from '@/platform/page'
import { storage } from '@/platform/storage'
import { useGroupStore, useStallStore, type PersonalMode } from '@/stores/modes'
import {
  currentSession,
  getAccessToken,
  getRefreshToken,
  getStoredUserInfo,
  setAccessToken,
  setRefreshToken,
  type UserInfo,
} from '@/stores/session'
import { myId, useUserStore } from '@/stores/user'
import { later } from './later'

/** Who was signed in when a login ended; empty when nobody knows. Their pages may still lie beneath, also after a reload. */
const formerUserKey = 'formerUser'
/** Whether they were in their back offices. */
const formerModesKey = 'formerModes'

onAppEvent('logout', () => {
  storage.set(formerUserKey, myId())
  storage.set(formerModesKey, { group: useGroupStore().IsPersonal, stall: useStallStore().IsPersonal })
})

/**
 * The end of every way to sign in: keeps the tokens and goes where the user wanted to be.
 * False when the answer holds no access token; then nothing has changed.
 */
export async function completeSignIn(tokens: LoginTokens | undefined, redirect: string = homePage) {
  if (!tokens?.accessToken) {
    toast('登录失败')
    return false
  }
  toast('登录成功')
  // Somebody else may still be signed in: their socket, record and modes end here.
  useUserStore().logout()
  setAccessToken(tokens.accessToken)
  setRefreshToken(tokens.refreshToken ?? '')
  if (await arePagesOfOthers()) {
    // Any other page is the former user's: their parcel, their chat, a form with their name and street.
    const { tab, shareable } = pages.get(pagePath(redirect)) ?? {}
    await relaunch(tab || shareable ? (redirect as PageAddress) : homePage)
  } else if (isSignInPage(getCurrentPagePath())) await leaveSignInPage(redirect)
  return true
}

export const leaveSignInPage = (redirect: string = homePage): Promise<unknown> =>
  redirect === addressBelow() ? goBack() : replacePage(redirect as PageAddress).catch(() => replacePage(homePage))

/** Begins the session. Only where a login has ended here it is waited for who this is. */
async function arePagesOfOthers() {
  const former = storage.get<string>(formerUserKey)
  storage.remove(formerUserKey)
  if (former !== undefined) await refreshUserInfo().catch(() => undefined)
  void startSession()
  const isBack = Boolean(former) && myId() === former
  if (isBack) restoreModes()
  return former !== undefined && !isBack
}

function restoreModes() {
  const { group = 0, stall = 0 } = storage.get<Record<'group' | 'stall', PersonalMode>>(formerModesKey) ?? {}
  useGroupStore().setIsPersonal(group)
  useStallStore().setIsPersonal(stall)
}

/** Reads the signed-in user's record again. An answer that arrives after a sign-out or another sign-in is dropped. */
export async function refreshUserInfo() {
  const asked = currentSession()
  const { data } = await fetchUserInfo()
  if (asked === currentSession() && data) useUserStore().setUserInfo(data)
  return data
}

/** The signed-in user's id, also right after a sign-in, when the record is still on its way. Empty for a guest. */
export const awaitMyId = async () => myId() || (getAccessToken() && String((await refreshUserInfo())?.id ?? ''))

const retryTime = 30_000

/** Without the user's record no message finds its place, so it is asked for until it comes or the user signs out. */
export async function startSession() {
  const asked = currentSession()
  try {
    if (!getStoredUserInfo()) await quietly(refreshUserInfo)
    // The realtime client is heavy and of no use to guests, so it comes with the first sign-in.
    const { connectSocket } = await import('./socket')
    if (asked === currentSession()) connectSocket()
  } catch (error) {
    console.warn('The session could not be started yet', error)
    later(retryTime, () => asked === currentSession() && startSession())
  }
}

/** Gives the account its phone number; it goes on under new tokens. */
export async function bindPhone(record: { phone: string; verificationCode: string }) {
  const asked = currentSession()
  const { data: tokens } = await bindPhoneUser(record)
  if (asked !== currentSession()) return
  const { getUserInfo, setUserInfo } = useUserStore()
  setUserInfo({ ...getUserInfo(), phone: record.phone } as UserInfo)
  if (tokens?.accessToken) setAccessToken(tokens.accessToken)
  if (tokens?.refreshToken) setRefreshToken(tokens.refreshToken)
}

/** Signs out with the server, then here. When the server can't be reached the user stays signed in. */
export async function signOut() {
  await logoutUser({ refreshToken: getRefreshToken(), accessToken: getAccessToken() })
  await leaveSession()
}

/**
 * A new number or password ends every login, this one too. When the answer to it is lost, the login tells: if the server
 * renews it no more, the change was made.
 */
export async function changeLogin(
  change: () => Promise<unknown>,
  { done, doneUnheard }: Record<'done' | 'doneUnheard', string>,
) {
  try {
    await change()
    toastSuccess(done)
  } catch (reason) {
    if (!mayBeDone(reason) || !(await isLoginOver())) throw reason
    toast(doneUnheard)
  }
  await leaveSession()
}

const isLoginOver = () =>
  renewLogin(request).then(
    () => false,
    (refusal) => !keepsSession(refusal),
  )

/** Forgets the session on this phone and starts again at the sign-in page. */
export async function leaveSession() {
  useUserStore().logout()
  storage.remove(formerUserKey)
  await relaunch(phoneSignInPage)
}
