import { getStoredUserInfo } from '@/stores/session'

/** The signed-in user's id as text, whichever field the server put it in; empty when nobody is signed in. */
export function getMyId() {
  const user = getStoredUserInfo() as Partial<Record<'id' | 'userId' | 'userID' | 'uid', unknown>> | undefined
  return String(user?.id ?? user?.userId ?? user?.userID ?? user?.uid ?? '')
}
