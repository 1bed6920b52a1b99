import { askDevicePanel } from './devicePanel'
import { nativePlugin } from './nativePlugin'

export type PaymentProvider = 'alipay' | 'weixin'

interface PaymentPlugin {
  providers(): Promise<{ providers: PaymentProvider[] }>
  pay(options: { provider: PaymentProvider; orderInfo: unknown }): Promise<unknown>
}

const native = /* @__PURE__ */ nativePlugin<PaymentPlugin>('PelluPayment')

/** The payment providers that this build carries. */
export async function paymentProviders(): Promise<PaymentProvider[]> {
  if (__PHONE__) return (await native.call('providers')).providers
  return askDevicePanel<PaymentProvider[]>({
    service: '支付渠道',
    outcomes: [
      { label: '支付宝和微信', value: ['alipay', 'weixin'] },
      { label: '没有支付渠道', value: [] },
      { label: '查询失败', error: { errMsg: 'getProvider:fail' } },
    ],
  })
}

/** Pays with the provider's own order information. Rejects with `errMsg` when it fails or is cancelled. */
export const pay = (provider: PaymentProvider, orderInfo: unknown): Promise<unknown> =>
  __PHONE__
    ? native.call('pay', { provider, orderInfo })
    : askDevicePanel<unknown>({
        service: provider === 'alipay' ? '支付宝支付' : '微信支付',
        outcomes: [
          { label: '支付成功', value: { errMsg: 'requestPayment:ok' } },
          { label: '取消支付', error: { errMsg: 'requestPayment:fail cancel' } },
          { label: '支付失败', error: { errMsg: 'requestPayment:fail' } },
        ],
      })
