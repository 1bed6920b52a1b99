/*
 * Drives `launchPayment` with the provider module and the failure report mocked. Each test goes
 * through `launch`, which collects the handler calls, so that a wrong handler or a second call
 * shows up in the compared list. The cases follow the order of the steps: choosing provider and
 * order, nothing due, no order, no provider, failed payment.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { launchPayment, type PaymentData, type PayType } from './payment'

/**
 * `vi.mock` factories are moved above the imports, so the mocks they hand out have to be created
 * earlier still.
 */
const { pay, paymentProviders, report } = vi.hoisted(() => ({
  pay: vi.fn(),
  paymentProviders: vi.fn(),
  report: vi.fn(),
}))
vi.mock('@/platform/payment', () => ({ pay, paymentProviders }))
vi.mock('@/api/grouponOrderPay', () => ({ handlerPayErrorGrouponOrderPay: report }))

const logs = [vi.spyOn(console, 'log'), vi.spyOn(console, 'error')]

beforeEach(() => {
  // The reset drops the calls of the former test, and the return value keeps the console silent.
  for (const log of logs) log.mockReset().mockReturnValue(undefined)
  pay.mockReset().mockResolvedValue({ errMsg: 'requestPayment:ok' })
  paymentProviders.mockReset().mockResolvedValue(['alipay', 'weixin'])
  report.mockReset().mockResolvedValue(undefined)
})

/** Which handler was called with what, after everything has settled. */
async function launch(data: PaymentData | null, payType: PayType) {
  const calls: [string, unknown][] = []
  launchPayment(data, payType, {
    success: (result) => calls.push(['success', result]),
    fail: (error) => calls.push(['fail', error]),
  })
  // `launchPayment` returns nothing to wait for. A timer fires after the pending promise
  // callbacks, so by then the mocked payment has settled.
  await new Promise((resolve) => setTimeout(resolve))
  return calls
}

const weixinOrder = { prepayid: 'wx1' }

test.each<[string, PaymentData, PayType, string, unknown]>([
  ['WeChat parameters as text', { wechatPayParams: '{"prepayid":"wx1"}' }, 0, 'weixin', weixinOrder],
  ['WeChat text that is no JSON', { payParams: 'wx=1' }, 0, 'weixin', 'wx=1'],
  ['the first WeChat field that is filled', { wxPayParams: null, payParams: weixinOrder }, 0, 'weixin', weixinOrder],
  ['Alipay before a WeChat channel', { channel: 'WECHAT_APP', orderString: 'a=1' }, 1, 'alipay', 'a=1'],
  ['an Alipay channel before the pay type', { channel: 'alipay', alipayPayParams: 'a=1' }, 0, 'alipay', 'a=1'],
  ['an Alipay record with orderInfo only', { alipayPayParams: { orderInfo: 'a=2' } }, 1, 'alipay', 'a=2'],
  ['an Alipay order inside orderInfo', { orderInfo: { orderString: 'a=3' } }, 1, 'alipay', 'a=3'],
])('pays with %s', async (_, data, payType, provider, orderInfo) => {
  expect(await launch(data, payType)).toEqual([['success', { errMsg: 'requestPayment:ok' }]])
  expect(pay).toHaveBeenCalledExactlyOnceWith(provider, orderInfo)
  // The pattern matches a piece of each order in the table, so an order that reached the log would
  // fail here.
  expect(JSON.stringify(logs.map((log) => log.mock.calls))).not.toMatch(/a=|wx1|wx=/)
})

test('nothing due ends at once, whatever the other provider was given', async () => {
  // With pay type 1 `isNothingDue` looks at `alipayPayParams` alone, so the filled WeChat field
  // doesn't count.
  const data = { success: true, channel: null, wechatPayParams: weixinOrder }
  expect(await launch(data, 1)).toEqual([['success', undefined]])
  expect(paymentProviders).not.toHaveBeenCalled()
})

// Null lacks `success`, and the other has a channel that isn't null: neither passes as nothing
// due, and neither holds an order.
test.each([[null], [{ success: true, channel: 'ALIPAY' }]])('without an order %j fails', async (data) => {
  expect(await launch(data, 1)).toEqual([['fail', { errMsg: '支付参数缺失', paymentData: data }]])
  expect(paymentProviders).not.toHaveBeenCalled()
})

test('a build without the provider fails before paying, and reports nothing', async () => {
  paymentProviders.mockResolvedValue(['alipay'])
  // The trade number is there, so a report would be possible: it stays out because the provider
  // check fails before `pay` is tried.
  const data = { wechatPayParams: weixinOrder, orderNo: 'T1' }
  expect(await launch(data, 0)).toEqual([
    ['fail', { errMsg: expect.stringMatching(/service not found$/), detail: expect.stringContaining('微信') }],
  ])
  paymentProviders.mockRejectedValue({ errMsg: 'getProvider:fail' })
  expect(await launch(data, 0)).toEqual([['fail', { errMsg: 'getProvider:fail' }]])
  expect(pay).not.toHaveBeenCalled()
  expect(report).not.toHaveBeenCalled()
})

test('a cancelled payment is reported under its trade number, and fails also when the report does', async () => {
  pay.mockRejectedValue({ errMsg: 'requestPayment:fail cancel' })
  // The rejected report is swallowed, so `fail` still gets the payment's own error and not "500".
  report.mockRejectedValue('500')
  const cancelled = [['fail', { errMsg: 'requestPayment:fail cancel' }]]
  expect(await launch({ orderString: 'a=1' }, 1)).toEqual(cancelled)
  expect(report).not.toHaveBeenCalled()
  expect(await launch({ orderString: 'a=1', orderNo: 'T1' }, 1)).toEqual(cancelled)
  expect(report).toHaveBeenCalledExactlyOnceWith({ tradeNo: 'T1' })
})
