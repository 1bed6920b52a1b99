import { toastReason } from '@/api/reasonText'
import { oneKeyLogin } from '@/api/signIn'
import { toast } from '@/platform/messages'
import {
  checkEnvAvailable,
  getLoginToken,
  quitLoginPage,
  toastOnLoginPage,
  userControlAuthPageCancel,
  type OneTapAnswer,
} from '@/platform/oneTap'
import { wait } from '@/platform/wait'
import { completeSignIn } from '@/utils/signIn'
import { initOneTapAuth } from './initOneTapAuth'
import { oneTapPageSettings } from './oneTapPage'

const oneTapErrorTexts: Record<string, string> = {
  600017:
    '号码认证密钥无效，请在 config 的 aliAuth.androidSecret 填入阿里云控制台 Android 方案密钥（包名 com.halvorn.pellu）',
  600004: '获取运营商信息失败，请检查网络或 SIM 卡',
  600007: '未检测到 SIM 卡',
  600008: '蜂窝网络未开启或不稳定',
}

const leftPage = ['700000', '700010', '700011']
const environmentPatience = 6000

export function oneTapErrorText(answer: unknown) {
  const { resultCode = '', msg } = (answer ?? {}) as Partial<OneTapAnswer>
  return oneTapErrorTexts[resultCode] || msg || '一键登录不可用，请使用手机号登录'
}

/** Signs in with the phone's own number, which the mobile carrier confirms on a page of its own. */
export function useOneTapSignIn(redirect?: string) {
  let pageShown = false
  let attempt = 0

  async function closePage() {
    await quitLoginPage().catch((error) => console.warn('The one-tap page was not closed', error))
    pageShown = false
  }

  async function cancelPage() {
    await userControlAuthPageCancel().catch((error) => console.warn('The one-tap page was not cancelled', error))
    await closePage()
  }

  async function exchange(loginToken: string) {
    try {
      const { data } = await oneKeyLogin(loginToken)
      await closePage()
      await completeSignIn(data, redirect)
    } catch (reason) {
      toastReason(reason, '登录失败')
      await closePage()
    }
  }

  function onToken(answer: OneTapAnswer) {
    if (answer.resultCode === '600001') pageShown = true
    else if (answer.resultCode === '600000') void exchange(answer.token ?? '')
    else {
      void closePage()
      toast(oneTapErrorText(answer))
    }
  }

  function onEvent({ resultCode, result }: OneTapAnswer) {
    if (leftPage.includes(resultCode)) void cancelPage()
    else if (resultCode === '700002' && !result?.isChecked) void toastOnLoginPage('请同意服务条款')
  }

  /** Whether the service can work here. Undefined when it took too long: an answer after that counts for nothing. */
  function checkEnvironment() {
    return Promise.race([checkEnvAvailable(2), wait(environmentPatience)])
  }

  return async function signIn() {
    const started = ++attempt
    try {
      await initOneTapAuth()
      if (pageShown) await cancelPage()
      const environment = await checkEnvironment()
      if (started !== attempt) return
      if (!environment) return toast('一键登录环境检测超时，请使用手机号登录')
      if (environment.resultCode !== '600000') return toast(oneTapErrorText(environment))
      await getLoginToken({ timeout: 5000, uiConfig: oneTapPageSettings(), onToken, onEvent })
    } catch (error) {
      toast(oneTapErrorText(error))
    }
  }
}
