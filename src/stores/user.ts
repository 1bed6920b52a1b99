import { defineStore } from 'pinia'
import { shallowRef } from 'vue'
import { useClubStore } from './club'
import { useGroupStore, useStallStore } from './modes'
import {
  getAccessToken,
  getStoredUserInfo,
  removeAccessToken,
  removeRefreshToken,
  removeStoredUserInfo,
  saveStoredUserInfo,
  type UserInfo,
} from './session'

let socketTeardownHook = () => {}

/** The socket client puts its teardown here, so that the connection closes before the token disappears. */
export const setSocketTeardownHook = (teardown: () => void) => void (socketTeardownHook = teardown)

export const useUserStore = defineStore('user', () => {
  const userInfo = shallowRef(getStoredUserInfo())

  function setUserInfo(record: UserInfo) {
    userInfo.value = record
    saveStoredUserInfo(record)
  }

  const getUserInfo = () => userInfo.value ?? getStoredUserInfo()

  function setInviteCode(code: string) {
    const record = getUserInfo()
    if (record) setUserInfo({ ...record, myInviteCode: code })
  }

  function clearUserInfo() {
    userInfo.value = undefined
    removeStoredUserInfo()
  }

  /** Signs out on this phone. Nothing is sent, no page changes: that is the caller's part. Guests notice nothing. */
  function logout() {
    if (!getAccessToken() && !getUserInfo()) return
    socketTeardownHook()
    removeAccessToken()
    removeRefreshToken()
    clearUserInfo()
    useGroupStore().setIsPersonal(0)
    useStallStore().setIsPersonal(0)
    useClubStore().setClubInfo({})
  }

  return { userInfo, setUserInfo, getUserInfo, setInviteCode, clearUserInfo, logout }
})

/** The signed-in user's id as text, whichever field the server put it in; empty when nobody is signed in. */
export function myId() {
  const user = useUserStore().getUserInfo() as Partial<Record<'id' | 'userId' | 'userID' | 'uid', unknown>> | undefined
  return String(user?.id ?? user?.userId ?? user?.userID ?? user?.uid ?? '')
}
