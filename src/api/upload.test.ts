import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { openDialog, toastText } from '@/platform/messages'
import { TransportError, transportCodes } from '@/platform/http'
import { upload } from '@/platform/transfer'
import { stack, type PageEntry } from '@/platform/page/stack'
import { getAccessToken, setAccessToken, setRefreshToken } from '@/stores/session'
import { useUserStore } from '@/stores/user'
import { appShown } from '@/platform/app'
import { post } from './client'
import { mayBeDone } from './reasonText'
import { uploadFile, uploadToFileService } from './upload'

vi.mock('@/platform/transfer', () => ({ upload: vi.fn() }))
const openPage = vi.hoisted(() => vi.fn())
vi.mock('@/platform/page', async (original) => ({
  ...(await original<object>()),
  openPage,
  getCurrentPagePath: () => '/pages/release/release?type=image',
}))

const answers = (status: number, body: unknown) =>
  vi.mocked(upload).mockResolvedValue({ status, text: typeof body === 'string' ? body : JSON.stringify(body) })
const lost = new TransportError(transportCodes.interrupted, '网络中断')
const sent = () => vi.mocked(upload).mock.lastCall![0]

beforeEach(() => {
  setActivePinia(createPinia())
  vi.clearAllMocks()
  toastText.value = ''
  setAccessToken('mine')
})
afterEach(() => vi.useRealTimers())

test('sends the file with the token, and gives back where it is stored', async () => {
  answers(200, { code: 200, success: true, data: 'https://files/1.png' })
  const { data } = await uploadToFileService({ filePath: 'blob:1#a.png' })
  expect(data).toBe('https://files/1.png')
  expect(sent()).toMatchObject({ name: 'file', timeout: 60_000, headers: { Authorization: 'Bearer mine' } })
  expect(sent().url).toMatch(/\/v1\/system\/file\/upload\/0$/)

  await uploadFile({ url: '/v1/system/file/upload', filePath: 'x', params: { kind: 1 }, headers: { isToken: false } })
  expect(sent().url).toMatch(/\/upload\?kind=1$/)
  expect(sent().headers).toBeUndefined()
})

test('a picture goes once more with a new token when its own has ended, and nobody is asked', async () => {
  setRefreshToken('refresh')
  const renewal = { success: true, data: { accessToken: 'new' } }
  vi.stubGlobal('fetch', async () => Response.json(renewal))
  vi.mocked(upload).mockImplementation(async ({ headers }) =>
    headers?.Authorization === 'Bearer new'
      ? { status: 200, text: '{"code":200,"success":true,"data":"https://files/1.png"}' }
      : { status: 401, text: '' },
  )
  const pictures = await Promise.all([1, 2].map(() => uploadToFileService({ filePath: 'x' })))
  expect(pictures.map(({ data }) => data)).toEqual(['https://files/1.png', 'https://files/1.png'])
  expect(openDialog.value).toBeUndefined()

  // Nobody has refused the login when the renewal finds no line.
  setAccessToken('old')
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')))
  await expect(uploadToFileService({ filePath: 'x' })).rejects.toBeTruthy()
  expect([toastText.value, getAccessToken()]).toEqual(['请求失败，请检查网络是否正常', 'old'])
  setRefreshToken('')
})

test('a picture from the gallery waits for the small call that renews the token, and goes once', async () => {
  setRefreshToken('refresh')
  const calls: string[] = []
  vi.stubGlobal('fetch', async (url: string, { headers }: RequestInit) => {
    calls.push(url.split('/').pop()!)
    if (url.endsWith('refreshToken')) return Response.json({ success: true, data: { accessToken: 'new' } })
    const isNew = (headers as Record<string, string>).Authorization === 'Bearer new'
    return Response.json({ success: isNew, code: isNew ? 200 : 401 })
  })
  vi.mocked(upload).mockImplementation(async ({ headers }) => {
    calls.push(headers!.Authorization!)
    return { status: 200, text: '{"code":200,"success":true,"data":"https://files/1.png"}' }
  })
  appShown.value = !appShown.value
  await Promise.all([1, 2].map(() => uploadToFileService({ filePath: 'x' })))
  await uploadToFileService({ filePath: 'x' })
  const beat = 'userOnlineHeartbeat'
  expect(calls).toEqual([beat, 'refreshToken', beat, 'Bearer new', 'Bearer new', 'Bearer new'])
})

test('a picture whose sender signs out before it leaves stays here, and the next user is asked nothing', async () => {
  vi.stubGlobal('fetch', async () => {
    useUserStore().logout()
    setAccessToken('of the next user')
    return Response.json({ success: true })
  })
  appShown.value = !appShown.value
  await expect(uploadToFileService({ filePath: 'x' })).rejects.toBeTruthy()
  expect(upload).not.toHaveBeenCalled()
  expect([toastText.value, openDialog.value]).toEqual(['', undefined])
})

test('a refused file goes again with a token of its own, and a second refusal ends no login', async () => {
  setRefreshToken('refresh')
  const tokens: string[] = []
  vi.stubGlobal('fetch', async () => Response.json({ success: true, data: { accessToken: `new ${tokens.length}` } }))
  vi.mocked(upload).mockImplementation(async ({ headers }) => {
    tokens.push(headers!.Authorization!)
    // Renewed by another call while the file was on its way, and ended again.
    if (tokens.length === 1) setAccessToken('of another call')
    return { status: 401, text: '' }
  })
  await expect(uploadToFileService({ filePath: 'x' })).rejects.toBeTruthy()
  expect(tokens).toEqual(['Bearer mine', 'Bearer new 1'])
  expect([toastText.value, openDialog.value, getAccessToken()]).toEqual([
    '请求失败，请检查网络是否正常',
    undefined,
    'new 1',
  ])
})

test('a picture that meets a gap in the line goes again after it, and nobody hears of the first try', async () => {
  answers(200, { code: 200, success: true, data: 'https://files/1.png' })
  vi.mocked(upload).mockRejectedValueOnce(lost)
  vi.useFakeTimers()
  const picture = uploadToFileService({ filePath: 'x', again: true })
  await vi.advanceTimersByTimeAsync(3000)
  expect(upload).toHaveBeenCalledOnce()
  await vi.advanceTimersByTimeAsync(3000)
  expect((await picture).data).toBe('https://files/1.png')
  expect([vi.mocked(upload).mock.calls.length, toastText.value]).toEqual([2, ''])
})

test('who has left the page hears nothing of its upload, which goes no second time', async () => {
  stack.push({} as PageEntry)
  vi.mocked(upload).mockImplementation(async () => {
    stack.pop()
    throw lost
  })
  vi.useFakeTimers()
  const picture = uploadToFileService({ filePath: 'x', again: true })
  await Promise.all([expect(picture).rejects.toBeTruthy(), vi.runAllTimersAsync()])
  expect([vi.mocked(upload).mock.calls.length, toastText.value]).toEqual([1, ''])
})

test('a picture that is refused after its sender has signed out asks the next user nothing', async () => {
  setRefreshToken('refresh')
  vi.stubGlobal('fetch', async () => Response.json({ success: true, data: { accessToken: 'new' } }))
  vi.mocked(upload).mockImplementation(async ({ headers }) => {
    if (headers?.Authorization === 'Bearer new') {
      useUserStore().logout()
      setAccessToken('of the next')
    }
    return { status: 401, text: '' }
  })
  await expect(uploadToFileService({ filePath: 'x' })).rejects.toBeTruthy()
  expect([openDialog.value, getAccessToken()]).toEqual([undefined, 'of the next'])
})

test.each([
  ['a refusal with a sentence', 200, { code: 403, message: '文件太大' }, '文件太大', '文件太大'],
  ['a proxy that answers with a page', 502, '<html>', '内容存在违规', '内容存在违规'],
  ['a success that is none', 200, '', '内容存在违规', '内容存在违规'],
  ['a broken server', 500, '', '请求失败，请检查网络是否正常', '500'],
])('%s is said and rejected', async (_, status, body, said, reason) => {
  answers(status, body)
  await expect(uploadToFileService({ filePath: 'x' })).rejects.toBe(reason)
  expect(toastText.value).toBe(said)
})

test('a table that meets a proxy without patience may have been read all the same', async () => {
  answers(504, '<html>')
  const reason = await uploadFile({ url: '/v1/system/boothGoodsMaster/importData/1', filePath: 'x' }).catch(
    (error: unknown) => error,
  )
  expect([mayBeDone(reason), toastText.value]).toEqual([true, '请求失败，请检查网络是否正常'])
})

test('nine pictures refused together ask once, sign out once and open one sign-in page', async () => {
  answers(200, { code: 401 })
  const dialogs: unknown[] = []
  const results = await Promise.allSettled(
    Array.from({ length: 9 }, () =>
      uploadToFileService({ filePath: 'x' }).finally(() => dialogs.push(openDialog.value)),
    ),
  )
  expect(results.every((result) => result.status === 'rejected' && result.reason === '请先登录后再进行操作')).toBe(true)
  expect(new Set(dialogs).size).toBe(1)
  expect(getAccessToken()).toBe('mine')

  openDialog.value!.answer({ confirm: true, value: '' })
  await vi.waitFor(() => expect(openPage).toHaveBeenCalledTimes(1))
  expect(openPage.mock.lastCall![0]).toContain(encodeURIComponent('/pages/release/release?type=image'))
  expect(getAccessToken()).toBe('')
})

test('a call refused while the question is open leaves it there, and the user signed in', async () => {
  answers(200, { code: 401 })
  vi.stubGlobal('fetch', async () => new Response('{}', { status: 401 }))
  await expect(uploadToFileService({ filePath: 'x' })).rejects.toBeTruthy()
  await expect(post('user/userOnlineHeartbeat')).rejects.toBeTruthy()
  expect(openDialog.value?.text).toMatch('您可以继续留在该页面')
  expect(getAccessToken()).toBe('mine')
})
