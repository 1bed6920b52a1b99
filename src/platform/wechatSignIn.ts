import { askDevicePanel } from './devicePanel'
import { nativePlugin } from './nativePlugin'

/** The user's WeChat account, as far as WeChat told. */
export interface WechatAccount {
  openid?: string
  access_token?: string
}

interface SignInPlugin {
  providers(): Promise<{ providers: string[] }>
  signInWithWechat(): Promise<WechatAccount>
}

const native = /* @__PURE__ */ nativePlugin<SignInPlugin>('PelluSignIn')

/** The outside accounts that this build can sign in with: "weixin". */
export const signInProviders = async (): Promise<string[]> =>
  !__PHONE__ ? ['weixin'] : native.isBuiltIn() ? (await native.call('providers')).providers : []

/** Rejects with `code` and `errMsg`: -8 when WeChat is not installed, -2 when the user cancels. */
export const signInWithWechat = (): Promise<WechatAccount> =>
  __PHONE__
    ? native.call('signInWithWechat')
    : askDevicePanel<WechatAccount>({
        service: '微信登录',
        outcomes: [
          { label: '同意授权', value: { openid: 'wechat-sample', access_token: 'wechat-sample-token' } },
          { label: '取消', error: { code: -2, errMsg: 'login:fail cancel' } },
          { label: '未安装微信', error: { code: -8, errMsg: 'login:fail not installed' } },
          { label: '未集成微信登录', error: { code: -1, errMsg: 'login:fail provider not find' } },
          { label: '授权信息不完整', value: { openid: 'wechat-sample' } },
          { label: '其他失败', error: { code: -100, errMsg: '' } },
        ],
      })
