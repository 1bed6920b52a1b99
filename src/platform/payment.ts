import { askDevicePanel, speaksForProviders, tellBackend } from './devicePanel'
import { nativePlugin } from './nativePlugin'

export type PaymentProvider = 'alipay' | 'weixin'

interface PaymentPlugin {
  providers(): Promise<{ providers: PaymentProvider[] }>
  pay(options: { provider: PaymentProvider; orderInfo: unknown }): Promise<unknown>
}

const native = /* @__PURE__ */ nativePlugin<PaymentPlugin>('PelluPayment')

/** The payment providers that this build carries. */
export async function paymentProviders(): Promise<PaymentProvider[]> {
  if (__PHONE__) return native.isBuiltIn() ? (await native.call('providers')).providers : []
  if (!(await speaksForProviders())) return []
  ending = await askDevicePanel<PaymentEnding | undefined>({
    service: '支付',
    outcomes: [
      { label: '支付成功', value: 'paid' },
      { label: '取消支付', value: 'cancelled' },
      { label: '支付失败', value: 'failed' },
      { label: '没有支付渠道', value: undefined },
      { label: '查询渠道失败', error: { errMsg: 'getProvider:fail' } },
    ],
  })
  return ending ? ['alipay', 'weixin'] : []
}

/** Pays with the provider's own order information. Rejects with `errMsg` when it fails or is cancelled. */
export async function pay(provider: PaymentProvider, orderInfo: unknown): Promise<unknown> {
  if (__PHONE__) return native.call('pay', { provider, orderInfo })
  if (ending !== 'paid') throw { errMsg: `requestPayment:fail${ending === 'cancelled' ? ' cancel' : ''}` }
  await tellServer(orderInfo)
  return { errMsg: 'requestPayment:ok' }
}

type PaymentEnding = 'paid' | 'cancelled' | 'failed'

/** One answer of the device panel stands for a whole payment: whether there is a provider, and how it ends. */
let ending: PaymentEnding | undefined

/** Money that arrives is the provider's news, not the app's: which trade it is for, and how much has come. */
async function tellServer(orderInfo: unknown) {
  const text = typeof orderInfo === 'string' ? orderInfo : JSON.stringify(orderInfo)
  const [orderNo, amount] = [/orderNo\W+([\w-]+)/, /amount\W+([\d.]+)/].map((name) => name.exec(text)?.[1])
  if (orderNo) await tellBackend('pay', { orderNo, amount })
}
