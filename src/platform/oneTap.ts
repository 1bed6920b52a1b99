import { platformName } from './device'
import { askDevicePanel } from './devicePanel'
import { toast } from './messages'
import { nativePlugin } from './nativePlugin'

/** What the carrier sign-in service says: at the end of a call, or while its own page is open. */
export interface OneTapAnswer {
  resultCode: string
  msg?: string
  /** The login token that the server exchanges for a session. */
  token?: string
  result?: { isChecked?: boolean }
}

interface OneTapPage {
  /** Milliseconds until the service gives up. */
  timeout: number
  uiConfig: Record<string, unknown>
  onToken(answer: OneTapAnswer): void
  onEvent(answer: OneTapAnswer): void
}

interface OneTapPlugin {
  setAuthSDKInfo(options: { key: string }): Promise<OneTapAnswer>
  checkEnvAvailable(options: { type: number }): Promise<OneTapAnswer>
  getLoginToken(options: Pick<OneTapPage, 'timeout' | 'uiConfig'>): Promise<void>
  quitLoginPage(): Promise<void>
  userControlAuthPageCancel(): Promise<void>
  removeAllListeners(): Promise<void>
  addListener(event: 'token' | 'event', listener: (answer: OneTapAnswer) => void): Promise<unknown>
}

const native = /* @__PURE__ */ nativePlugin<OneTapPlugin>('AliCloud-NirvanaPns')

const succeeded: OneTapAnswer = { resultCode: '600000' }

export const hasOneTap = (): boolean => !__PHONE__ || native.isBuiltIn()

/** Hands over the key. On iOS the service may never answer. */
export const setAuthSDKInfo = async (key: string): Promise<OneTapAnswer> =>
  __PHONE__ ? ((await native.call('setAuthSDKInfo', { key })) ?? succeeded) : succeeded

/** Whether one-tap sign-in is possible on this phone now. It may never answer. */
export const checkEnvAvailable = (type: number): Promise<OneTapAnswer> =>
  __PHONE__
    ? native.call('checkEnvAvailable', { type })
    : askDevicePanel<OneTapAnswer | undefined>({
        service: '一键登录环境检测',
        outcomes: [
          { label: '可用', value: succeeded },
          { label: '获取运营商信息失败', value: { resultCode: '600004' } },
          { label: '没有 SIM 卡', value: { resultCode: '600007' } },
          { label: '蜂窝网络未开启', value: { resultCode: '600008' } },
          { label: '密钥无效', value: { resultCode: '600017' } },
          { label: '没有插件', error: new Error('AliCloud-NirvanaPns unavailable') },
          { label: '不回答', value: undefined },
        ],
      }).then((answer) => answer ?? new Promise<never>(() => {}))

/** Opens the service's own sign-in page. */
export async function getLoginToken({ timeout, uiConfig, onToken, onEvent }: OneTapPage): Promise<void> {
  if (!__PHONE__) return answerForUser(onToken, onEvent)
  await native.call('removeAllListeners')
  await native.call('addListener', 'token', onToken)
  await native.call('addListener', 'event', onEvent)
  await native.call('getLoginToken', { timeout, uiConfig })
}

export const quitLoginPage = async (): Promise<void> => (__PHONE__ ? native.call('quitLoginPage') : undefined)

export const userControlAuthPageCancel = async (): Promise<void> =>
  __PHONE__ ? native.call('userControlAuthPageCancel') : undefined

/** Says something above the service's page, where the app's own toast would lie beneath. */
export async function toastOnLoginPage(text: string): Promise<void> {
  if (!__PHONE__) return toast(text)
  const { Toast } = await import('@capacitor/toast')
  await Toast.show({ text })
}

async function answerForUser(onToken: OneTapPage['onToken'], onEvent: OneTapPage['onEvent']) {
  onToken({ resultCode: '600001' })
  const tell = await askDevicePanel({
    service: '一键登录',
    detail: '138****8000',
    outcomes: [
      { label: '本机号码一键登录', value: () => onToken({ ...succeeded, token: 'one-tap:13800138000' }) },
      { label: '离开', value: () => onEvent({ resultCode: platformName() === 'android' ? '700011' : '700000' }) },
      { label: '其他登录方式', value: () => onToken({ resultCode: '700001' }) },
      { label: '获取运营商信息失败', value: () => onToken({ resultCode: '600004' }) },
    ],
  })
  tell()
}
