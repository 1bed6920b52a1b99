import { homePage, oneTapSignInPage, pages, phoneSignInPage } from '@/pages'
import { confirmDialog } from '@/platform/messages'
import { getCurrentPagePath, isWrittenOn, openPage, pageAddress, pagePath, replacePage } from '@/platform/page'
import { currentSession, getAccessToken } from '@/stores/session'
import { useUserStore } from '@/stores/user'

let expiryHandled = false

/** However many calls and uploads are refused, an expired login is handled once. */
export async function handleExpiryOnce(handle: () => Promise<unknown>) {
  if (expiryHandled) return
  expiryHandled = true
  await handle().finally(() => (expiryHandled = false))
}

export const isSignInPage = (address: string) =>
  [oneTapSignInPage, phoneSignInPage].some((page) => address.includes(page))

/** Whether the page on top loads only what is the user's own. */
export const isOnOwnPage = () => pages.get(pagePath(getCurrentPagePath()))?.needsLogin === 'to load'

export function handleSessionExpired() {
  const address = getCurrentPagePath() || homePage
  if (isSignInPage(address)) return
  void handleExpiryOnce(() => leaveExpiredSession(address))
}

async function leaveExpiredSession(address: string) {
  const toSignIn = () => replacePage(signInAddress(address))
  if (pages.get(pagePath(address))?.needsLogin) {
    useUserStore().logout()
    return toSignIn()
  }
  const question = '登录已过期，请重新登录后继续操作'
  if (isWrittenOn() && (getAccessToken() || address === stayedOn)) return signInAbove(question)
  if (await askToSignInAgain(question)) await toSignIn()
}

/** Offers the sign-in page above this one, which waits beneath with all that was written there. */
export async function signInAbove(question: string) {
  const address = getCurrentPagePath() || homePage
  if (await askToSignInAgain(question)) await openPage(signInAddress(address))
}

/** Where a login has ended last. Whoever has gone on there as a guest sees and writes what is their own. */
let stayedOn = ''

/** Signs out, whichever answer is given. Guests are asked to sign in. */
async function askToSignInAgain(question: string) {
  const session = currentSession()
  if (getAccessToken()) stayedOn = getCurrentPagePath()
  const confirmed = await confirmDialog(getAccessToken() ? question : '您还未登录，请先进行登录')
  // A sign-out closes the question too; then somebody else may be signed in by now.
  if (session !== currentSession()) return false
  useUserStore().logout()
  return confirmed
}

/** The phone sign-in page, which leads back to the given address. */
const signInAddress = (redirect: string) => pageAddress(phoneSignInPage, { redirect })
