import { toastReason } from '@/api/reasonText'
import { wxOneKeyLogin } from '@/api/signIn'
import { useBusy } from '@/composables/useBusy'
import { confirmDialog, toast, withOverlay } from '@/platform/messages'
import { signInProviders, signInWithWechat, type WechatAccount } from '@/platform/wechatSignIn'
import { completeSignIn } from '@/utils/signIn'

const notBuiltIn = '当前安装包未集成微信登录，请重新打包后重试'

/** Signs in with the user's WeChat account. `useNumber` leads those without WeChat to the phone sign-in. */
export function useWechatSignIn(useNumber: () => void, redirect?: string) {
  const { busy, run } = useBusy()

  /** Undefined when it came to nothing; the user has been told why. */
  async function authorise() {
    const providers = await signInProviders().catch(() => undefined)
    if (!providers) return void toast('无法获取登录服务，请使用手机号登录')
    if (!providers.includes('weixin')) return void toast(notBuiltIn)
    const account = await signInWithWechat().catch((error) => void explain(error))
    if (!account) return
    const { openid: openId, access_token: accessToken } = account as WechatAccount
    if (openId && accessToken) return { openId, accessToken }
    toast('微信授权信息不完整，请重试或使用手机号登录')
  }

  function explain(error: { code?: number | string; errMsg?: string; message?: string }) {
    // The phone's shell hands every code over as text.
    const code = Number(error.code)
    const text = error.errMsg || error.message || ''
    if (/provider not find/i.test(text)) return toast(notBuiltIn)
    if (code === -8 || /未安装|not installed/.test(text)) return void offerNumber()
    if (code === -2 || text.includes('cancel')) return toast('已取消微信授权')
    toast(text || '微信授权失败，请重试或使用手机号登录')
  }

  async function offerNumber() {
    const confirmed = await confirmDialog('当前设备未安装微信，无法使用微信登录。请改用手机号登录。', {
      title: '无法使用微信登录',
      confirmText: '手机号登录',
    })
    if (confirmed) useNumber()
  }

  async function exchange(account: { openId: string; accessToken: string }) {
    try {
      return await wxOneKeyLogin(account)
    } catch (reason) {
      toastReason(reason, '微信登录失败，请使用手机号登录')
    }
  }

  const signIn = () =>
    run(async () => {
      const answer = await withOverlay('微信登录中...', async () => {
        const account = await authorise()
        return account && exchange(account)
      })
      if (answer) await completeSignIn(answer.data, redirect)
    })

  return { busy, signIn }
}
