import { oneTapSignInPage, phoneSignInPage } from '@/pages'
import { askDialog } from '@/platform/messages'
import { getCurrentPagePath, openPage, pagePath } from '@/platform/page'
import { currentSession, getAccessToken } from '@/stores/session'
import { useUserStore } from '@/stores/user'

const bindPhonePage = '/pages/Setting/BindPhone'

/** Known of a signed-in user whose record has come. */
export function lacksPhone() {
  const user = getAccessToken() && useUserStore().getUserInfo()
  return Boolean(user && !user.phone)
}

/** What a call is rejected with that only somebody with a phone number may send. */
export const phoneMissing = '请先绑定手机号'

let bindPhoneAsked = false

let declinedIn: number | undefined

/** Whether the user was asked in this session, and would rather not. */
export const hasDeclined = () => declinedIn === currentSession()

/** A user without a phone number is asked to bind one instead of being signed out. */
export function bindPhoneGate() {
  if (!lacksPhone()) return false
  const page = pagePath(getCurrentPagePath())
  if ([bindPhonePage, oneTapSignInPage, phoneSignInPage, '/pages/login/SetPassword'].includes(page)) return false
  if (!bindPhoneAsked) void askToBindPhone()
  return true
}

async function askToBindPhone() {
  bindPhoneAsked = true
  const { confirm } = await askDialog({
    title: '绑定手机号',
    text: '当前账号还未绑定手机号，请先完成手机号绑定',
    confirmText: '去绑定',
  })
  bindPhoneAsked = false
  if (confirm) await openPage(bindPhonePage)
  else declinedIn = currentSession()
}
