import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { TransportError, transportCodes, type HttpAnswer, type HttpRequest } from '@/platform/http'
import { loadStorage, storage } from '@/platform/storage'
import { getAccessToken, setAccessToken, setRefreshToken } from '@/stores/session'
import { useUserStore } from '@/stores/user'
import { post } from './client'
import { quietly } from './quietly'
import { reasonText, RenewalError } from './reasonText'
import { request } from './request'

const backend = vi.hoisted(() => ({ answer: vi.fn<(call: HttpRequest) => unknown>(), page: '/pages/x/x?id=7' }))
const said = vi.hoisted(() => ({
  toasts: [] as string[],
  questions: [] as string[],
  confirm: false,
  isWrittenOn: false,
  went: [] as string[],
}))

vi.mock('@/platform/http', async (original) => ({
  ...(await original<typeof import('@/platform/http')>()),
  http: async (call: HttpRequest) => (await backend.answer(call)) as HttpAnswer,
}))
vi.mock('@/platform/messages', () => ({
  toastInTurn: (text: string) => said.toasts.push(text),
  confirmDialog: async (text: string) => (said.questions.push(text), said.confirm),
  askDialog: async ({ text }: { text: string }) => (said.questions.push(text), { confirm: said.confirm }),
}))
vi.mock('@/platform/page', async () => ({
  ...(await vi.importActual<object>('@/platform/page/address')),
  getCurrentPagePath: () => backend.page,
  isWrittenOn: () => said.isWrittenOn,
  openPage: async (path: string) => void said.went.push(`open ${path}`),
  replacePage: async (path: string) => void said.went.push(`replace ${path}`),
}))

const ok = (data?: unknown) => ({ status: 200, body: { code: 200, success: true, data } })
const refused = { status: 401, body: {} }
const isRenewal = (call: HttpRequest) => call.url.endsWith('/user/refreshToken')
const tokenOf = (call: HttpRequest) => call.headers?.Authorization
const settled = () => new Promise((resolve) => setTimeout(resolve))

beforeEach(() => {
  setActivePinia(createPinia())
  Object.assign(said, { toasts: [], questions: [], went: [], confirm: false, isWrittenOn: false })
  backend.answer.mockReset()
  backend.page = '/pages/x/x?id=7'
  setAccessToken('old')
  setRefreshToken('refresh')
  useUserStore().setUserInfo({ id: 1, phone: '13800138000' })
})
afterEach(() => {
  for (const key of storage.keys()) storage.remove(key)
})

describe('request', () => {
  it.each([
    ['a server error', { status: 500, body: {} }, '服务器内部错误', '500'],
    ['another status', { status: 502, body: undefined }, '数据异常', 502],
    [
      'a refusal in words',
      { status: 200, body: { code: 500, success: false, message: '名字太长' } },
      '名字太长',
      '名字太长',
    ],
    ['a sign-in page of a hotel', { status: 200, body: undefined }, '请求失败', '请求失败'],
  ])('tells %s once and rejects', async (_, answer, text, reason) => {
    backend.answer.mockReturnValue(answer)
    await expect(post('a/b')).rejects.toBe(reason)
    expect(said.toasts).toEqual([text])
  })

  it('says nothing of what nobody waits for, also after a renewal, and speaks beside it', async () => {
    const refusal = { status: 200, body: { success: false, message: '排队已结束' } }
    backend.answer.mockImplementation((call) => {
      if (isRenewal(call)) return ok({ accessToken: 'new' })
      return tokenOf(call) === 'Bearer new' ? refusal : refused
    })
    const unheard = quietly(() => post('a/b').catch(String))
    await Promise.all([unheard, post('a/c').catch(String)])
    expect(said.toasts).toEqual(['排队已结束'])
  })

  it('tells each user of a renewal that got no answer, and nobody of one that a quiet call has asked for', async () => {
    backend.answer.mockImplementation((call) => {
      if (isRenewal(call)) throw new TransportError(transportCodes.interrupted, 'offline')
      return refused
    })
    await quietly(() => post('a/b').catch(String))
    expect(said.toasts).toEqual([])
    await post('a/b').catch(String)
    expect(said.toasts).toEqual(['网络中断'])
  })

  it('renews the token once for calls refused together and repeats each', async () => {
    const calls: string[] = []
    backend.answer.mockImplementation((call) => {
      calls.push(`${call.url.split('/').pop()} ${tokenOf(call)}`)
      if (isRenewal(call)) return ok({ accessToken: 'new', refreshToken: 'refresh 2' })
      // The text code under HTTP 200 counts as a refusal too.
      return tokenOf(call) === 'Bearer new' ? ok(call.url) : { status: 200, body: { code: '403' } }
    })
    await Promise.all([post('a/1'), post('a/2'), post('a/3')])
    expect(calls.filter((call) => call.startsWith('refreshToken'))).toEqual(['refreshToken undefined'])
    expect(calls).toHaveLength(7)
    expect(storage.get('refreshToken')).toBe('refresh 2')
  })

  it.each([
    ['in the place of the page', 'replace', false],
    ['above what somebody has written', 'open', true],
  ])('ends a refused session once and signs in %s, which it leads back to with its query', async (_, way, written) => {
    Object.assign(said, { confirm: true, isWrittenOn: written })
    backend.answer.mockReturnValue(refused)
    const results = await Promise.allSettled([post('a/1'), post('a/2')])
    await settled()
    expect(results.map((result) => (result as PromiseRejectedResult).reason)).toEqual(['登录已过期', '登录已过期'])
    expect(said.questions).toEqual(['登录已过期，请重新登录后继续操作'])
    expect(said.went).toEqual([`${way} /pages/login/MobileLogin?redirect=%2Fpages%2Fx%2Fx%3Fid%3D7`])
    expect(getAccessToken()).toBe('')
  })

  it.each([
    ['no answer', () => Promise.reject(new TransportError(transportCodes.interrupted, 'offline'))],
    ['a broken server', () => ({ status: 502, body: undefined })],
  ])('stays signed in when the renewal gets %s', async (_, renewalAnswer) => {
    backend.answer.mockImplementation((call) => (isRenewal(call) ? renewalAnswer() : refused))
    await expect(post('a/b')).rejects.toBeTruthy()
    await settled()
    expect(said.questions).toEqual([])
    expect(getAccessToken()).toBe('old')
  })

  it('stores nothing from a renewal that outlived its session', async () => {
    backend.answer.mockImplementation((call) => {
      if (!isRenewal(call)) return refused
      useUserStore().logout()
      return ok({ accessToken: 'late', refreshToken: 'late' })
    })
    await expect(post('a/b')).rejects.toBeTruthy()
    expect(getAccessToken()).toBe('')
    expect(said.questions).toEqual([])
  })

  it('never repeats a call in the name of whoever signed in since', async () => {
    backend.answer.mockImplementation(async () => {
      useUserStore().logout()
      setAccessToken('somebody else')
      return refused
    })
    await expect(post('articleInteract/comment')).rejects.toBe('登录状态已改变，请重试')
    await settled()
    expect(backend.answer).toHaveBeenCalledTimes(1)
    expect(getAccessToken()).toBe('somebody else')
    expect(said.questions).toEqual([])
  })

  it.each([
    ['the same user', 1, 'new'],
    ['somebody else', 2, ''],
  ])('goes on with what another tab stored for %s', async (_, id, token) => {
    const disk = new Map([
      ['refreshToken', '"of the other tab"'],
      ['userInfo', JSON.stringify({ id })],
    ])
    await loadStorage({ readAll: async () => [], write: async () => {}, read: async (key) => disk.get(key) })
    backend.answer.mockImplementation((call) => {
      if (!isRenewal(call)) return tokenOf(call) === 'Bearer new' ? ok() : refused
      const { refreshToken } = call.body as { refreshToken: string }
      return refreshToken === 'of the other tab' ? ok({ accessToken: 'new' }) : refused
    })
    await post('a/b').catch(() => undefined)
    await settled()
    expect(getAccessToken()).toBe(token)
  })

  it.each([
    ['is renewed', 'new', () => ok({ accessToken: 'new' })],
    ['is not', 'old', () => refused],
  ])('asks a user without a phone number to bind one, whether their login %s', async (_, token, renewal) => {
    useUserStore().setUserInfo({ id: 1, phone: '' })
    said.confirm = true
    backend.answer.mockImplementation((call) => (isRenewal(call) ? renewal() : refused))
    await Promise.allSettled([post('a/1'), post('a/2')])
    expect(said.questions).toHaveLength(1)
    expect(said.went).toEqual(['open /pages/Setting/BindPhone'])
    expect(getAccessToken()).toBe(token)
  })

  it('signs out who has declined to name a number when their login is over, instead of asking for ever', async () => {
    useUserStore().setUserInfo({ id: 1, phone: '' })
    backend.answer.mockReturnValue(refused)
    for (const call of ['a/1', 'a/2']) await post(call).catch(String)
    await settled()
    expect(said.questions).toEqual([expect.stringContaining('绑定'), '登录已过期，请重新登录后继续操作'])
    expect(getAccessToken()).toBe('')
  })

  it('asks nothing for a guest on a page of their own, and what is open to all where they go on writing', async () => {
    useUserStore().logout()
    backend.answer.mockReturnValue(ok('here'))
    backend.page = '/pages/message/index'
    await expect(post('a/b')).rejects.toBeTruthy()
    await settled()
    expect(backend.answer).not.toHaveBeenCalled()
    expect(said.went).toEqual([expect.stringContaining('replace /pages/login/MobileLogin')])
    backend.page = '/pages/release/release'
    expect((await post('tag/select')).data).toBe('here')
  })

  it('renews the login of a user without a phone number like any other', async () => {
    useUserStore().setUserInfo({ id: 1, phone: '' })
    backend.answer.mockImplementation((call) => {
      if (isRenewal(call)) return ok({ accessToken: 'new' })
      return tokenOf(call) === 'Bearer new' ? ok('here') : refused
    })
    expect((await post('a/1')).data).toBe('here')
    expect(said.questions).toEqual([])
  })

  it('asks for the number also while the record of a new user is still on its way', async () => {
    useUserStore().clearUserInfo()
    backend.answer.mockImplementation((call) => {
      if (isRenewal(call)) return ok({ accessToken: 'new', refreshToken: 'refresh 2' })
      return call.url.endsWith('getUserInfo') ? ok({ id: 1, phone: '' }) : refused
    })
    await expect(post('a/1')).rejects.toBe('请先绑定手机号')
    expect(said.questions).toHaveLength(1)
    expect(getAccessToken()).toBe('new')

    // What still runs in the background must not sign them out of the page where they bind it.
    backend.page = '/pages/Setting/BindPhone'
    await expect(post('a/2')).rejects.toBe('请先绑定手机号')
    expect(said.questions).toHaveLength(1)
    expect(getAccessToken()).toBe('new')
  })

  it('hands codes on as numbers, however the server writes them, and leaves texts and ids alone', async () => {
    backend.answer.mockReturnValue(ok([{ status: '1', type: 'image', freeze: '', title: '12', id: '7' }]))
    const { data } = await post('a/b')
    expect(data).toEqual([{ status: 1, type: 'image', freeze: '', title: '12', id: '7' }])
  })

  it('keeps ids inside their own segment of the path', async () => {
    backend.answer.mockReturnValue(ok())
    await post('user/getOtherUserInfo', undefined, ['../../userOperate/attention/9'])
    expect(backend.answer.mock.lastCall![0].url).toMatch(/getOtherUserInfo\/\.\.%2F\.\.%2FuserOperate%2Fattention%2F9$/)
    expect(() => post('user/getOtherUserInfo', undefined, ['..'])).toThrow()
  })

  it('adds query values without a body on a GET', async () => {
    backend.answer.mockReturnValue(ok())
    await request({ url: '/v1/system/a/b', params: { name: 'a&b', none: undefined, page: 1 } })
    const call = backend.answer.mock.lastCall![0]
    expect(call.url).toMatch(/\/a\/b\?name=a%26b&page=1$/)
    expect(call.body).toBeUndefined()
  })
})

it('turns a reason into a sentence only when there is one to add', () => {
  expect(reasonText('名字太长', '失败')).toBe('名字太长')
  expect(reasonText(new Error('文件不见了'), '失败')).toBe('文件不见了')
  expect(reasonText(new TypeError('Failed to fetch dynamically imported module: http://x'), '失败')).toBe('失败')
  expect(reasonText(new RenewalError('本地没有 refreshToken'), '失败')).toBe('登录已过期')
  expect(reasonText(undefined, '失败')).toBe('失败')
  expect(reasonText(new TransportError(transportCodes.timeout, 'x'), '失败')).toBe('失败')
  for (const told of ['500', 502, new TransportError(600003, 'x')]) expect(reasonText(told, '失败')).toBe('')
})
