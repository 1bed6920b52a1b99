// @vitest-environment happy-dom
import { afterEach, expect, it, vi } from 'vitest'
import { getFaceCheckInfo } from './faceCheck'
import { pay, paymentProviders } from './payment'

afterEach(() => vi.unstubAllGlobals())

const page = () => new Response('<!doctype html>', { headers: { 'Content-Type': 'text/html' } })
const refuseOthers = (): never => {
  throw new TypeError('Failed to fetch')
}

it.each<[string, () => Response, boolean]>([
  ['knows the panel', () => Response.json({}), true],
  ['refuses with status 200', () => Response.json({ code: 404, success: false }), false],
  ['answers every address with its page', page, false],
  ['has no such address', () => Response.json({}, { status: 404 }), false],
  ['lets no other site ask', () => refuseOthers(), false],
])('a browser pays and checks faces only by a backend that hears of it: one that %s', async (_, answer, isHeard) => {
  window.devicePanel = { answers: { 支付: '支付成功', 人脸核验插件: '已安装' } }
  vi.stubGlobal('fetch', async () => answer())
  expect(await paymentProviders()).toEqual(isHeard ? ['alipay', 'weixin'] : [])
  expect((await getFaceCheckInfo()) !== undefined).toBe(isHeard)
})

it('a payment that the backend refuses is none', async () => {
  window.devicePanel = { answers: { 支付: '支付成功' } }
  vi.stubGlobal('fetch', async () => Response.json({}))
  await paymentProviders()
  vi.stubGlobal('fetch', async () => Response.json({ success: false, message: '交易不存在' }))
  await expect(pay('alipay', 'orderNo=T1&amount=2')).rejects.toThrow()
})
