import { isOutage } from '@/api/reasonText'
import { askDialog, toast, withOverlay } from '@/platform/messages'
import { openPage, usePage } from '@/platform/page'
import { wait } from '@/platform/wait'
import { useBusy } from '@/composables/useBusy'
import { useUserStore } from '@/stores/user'
import { realNameState } from '@/utils/codes'
import { refreshUserInfo } from '@/utils/signIn'

interface Texts {
  /** To who has not sent their papers yet. */
  unverified: string
  /** While they are being checked. */
  waiting: string
}

/** After that long without an answer a tap seems to have done nothing, in ms. */
const patience = 1000

/** Who sells must be known by name: lets the verified through, and shows everybody else the way. */
export function useCreationGate(texts: Texts) {
  const store = useUserStore()
  const { isOnTop } = usePage()
  const { run } = useBusy()
  const isVerified = () => store.userInfo?.certifyStatus === realNameState.verified

  async function readRecord() {
    const asked = refreshUserInfo()
    await Promise.race([asked, wait(patience)])
    // Whoever has handed in their papers may have passed: only the answer tells.
    if (store.userInfo?.certifyStatus === realNameState.interrupted) await withOverlay('加载中', () => asked)
  }

  async function mayCreate() {
    if (!store.userInfo) {
      const ask = { text: '您还未登录，请先进行登录', cancelText: '取消', confirmText: '去登录' }
      if ((await askDialog(ask)).confirm) await openPage('/pages/login/MobileLogin')
      return false
    }
    // The check may have passed a minute ago, on another page or on the server.
    if (!isVerified()) {
      await readRecord().catch((reason) => {
        // On a bad line this phone's own record decides.
        if (!isOutage(reason)) throw reason
      })
    }
    if (isVerified()) return true
    if (store.userInfo?.isRealName) {
      toast(texts.waiting)
      return false
    }
    const ask = { text: texts.unverified, cancelText: '暂不认证', confirmText: '去认证' }
    if ((await askDialog(ask)).confirm) await openPage('/pages/RealNameVerification/index')
    return false
  }

  /** Opens a page of creation, for whoever may. */
  const pass = (open: () => Promise<unknown>) => run(async () => (await mayCreate()) && isOnTop() && open())

  return { pass }
}
