import { handlerPayErrorGrouponOrderPay } from '@/api/grouponOrderPay'
import { platformName } from '@/platform/device'
import { pay, paymentProviders, type PaymentProvider } from '@/platform/payment'

/** What the server answers to a pay request. Which of the fields hold the order depends on the channel. */
export interface PaymentData {
  success?: boolean
  /** Null when nothing is to be paid online. */
  channel?: string | null
  alipayPayParams?: string | { orderString?: string; orderInfo?: unknown } | null
  orderString?: string | null
  wechatPayParams?: unknown
  weixinPayParams?: unknown
  wxPayParams?: unknown
  wechatPayParam?: unknown
  weixinPayParam?: unknown
  wxPayParam?: unknown
  payParams?: unknown
  orderInfo?: unknown
  /** The trade number under which a failed payment is reported. */
  orderNo?: string | null
}

/** 0 WeChat Pay, 1 Alipay. */
export type PayType = 0 | 1

interface PaymentError {
  errMsg: string
  detail?: string
  paymentData?: PaymentData | null
}

interface PaymentHandlers {
  /** Gets the provider's result, or nothing when nothing was due. */
  success: (result?: unknown) => void
  fail: (error: PaymentError) => void
}

export const paymentProviderLabels: Record<PaymentProvider, string> = { alipay: '支付宝', weixin: '微信' }

/** The `phoneType` of pay requests. */
export const getPhoneType = () => (platformName() === 'ios' ? 0 : 1)

/** Pays what the server answered. Exactly one handler is called, once; nothing is shown. */
export function launchPayment(paymentData: PaymentData | null, payType: PayType, { success, fail }: PaymentHandlers) {
  void settle(paymentData, payType).then(success, fail)
}

async function settle(paymentData: PaymentData | null, payType: PayType) {
  const data = paymentData ?? {}
  if (isNothingDue(data, payType)) return undefined

  const provider = chooseProvider(data, payType)
  const orderInfo = provider === 'alipay' ? alipayOrder(data) : provider && weixinOrder(data)
  if (!provider || !orderInfo) {
    console.error('[payment] invalid payment response', { payType, provider, channel: data.channel })
    throw { errMsg: '支付参数缺失', paymentData } satisfies PaymentError
  }

  await checkProvider(provider)
  // Order strings are good for paying: they stay out of the log.
  console.log('[payment] request', provider)
  try {
    return await pay(provider, orderInfo)
  } catch (error) {
    console.error('[payment] fail', error)
    if (data.orderNo) handlerPayErrorGrouponOrderPay({ tradeNo: data.orderNo }).catch(() => undefined)
    throw error
  }
}

/** Everything was covered by a coupon. */
export const isNothingDue = (data: PaymentData, payType: PayType) =>
  data.success === true && data.channel === null && !(payType === 0 ? data.wechatPayParams : data.alipayPayParams)

function chooseProvider(data: PaymentData, payType: PayType): PaymentProvider | undefined {
  const channel = (data.channel ?? '').toUpperCase()
  if (channel.includes('ALIPAY') || payType === 1) return 'alipay'
  if (/WECHAT|WEIXIN|WXPAY|^WX$/.test(channel) || payType === 0) return 'weixin'
  return undefined
}

function alipayOrder({ alipayPayParams, orderString, orderInfo }: PaymentData) {
  const inner = typeof alipayPayParams === 'object' ? alipayPayParams : undefined
  const order = inner?.orderString || inner?.orderInfo || alipayPayParams || orderString || orderInfo
  const text = (order as { orderString?: unknown } | undefined)?.orderString
  return typeof text === 'string' ? text : order
}

function weixinOrder(data: PaymentData) {
  const order =
    data.wechatPayParams ||
    data.weixinPayParams ||
    data.wxPayParams ||
    data.wechatPayParam ||
    data.weixinPayParam ||
    data.wxPayParam ||
    data.payParams ||
    data.orderInfo
  if (typeof order !== 'string') return order
  try {
    return JSON.parse(order) as unknown
  } catch {
    return order
  }
}

const missingProviderDetails: Record<PaymentProvider, string> = {
  weixin: `当前安装包未集成${paymentProviderLabels.weixin}支付，请勾选 Payment 模块后重新打包`,
  alipay: `当前 iOS 安装包的支付功能列表中没有登记${paymentProviderLabels.alipay}渠道，请登记后重新归档打包`,
}

async function checkProvider(provider: PaymentProvider) {
  try {
    if ((await paymentProviders()).includes(provider)) return
    throw { errMsg: 'requestPayment:fail service not found', detail: missingProviderDetails[provider] }
  } catch (error) {
    console.error('[payment] provider check fail', error)
    throw error
  }
}
