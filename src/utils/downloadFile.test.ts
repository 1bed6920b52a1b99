import { beforeEach, expect, test, vi } from 'vitest'
import { config } from '@/config'
import { keepDocument } from '@/platform/documents'
import { fileOf, registerFile } from '@/platform/files'
import { overlayTexts } from '@/platform/messages'
import { download } from '@/platform/transfer'
import { setAccessToken, setRefreshToken } from '@/stores/session'
import { downloadFile } from './downloadFile'

vi.mock('@/platform/transfer', () => ({ download: vi.fn() }))
vi.mock('@/platform/device', () => ({ platformName: () => 'web' }))
vi.mock('@/platform/documents', () => ({ allowDocumentFolder: async () => true, keepDocument: vi.fn() }))

const sent = () => vi.mocked(download).mock.lastCall![0]
let written = ''

const answers = (content: string, status = 200) =>
  vi.mocked(download).mockImplementation(async ({ fileName }) => {
    if (status !== 200) return { status }
    const file = registerFile(new Blob([content]), fileName)
    written = file.path
    return { status, file }
  })

beforeEach(() => {
  vi.clearAllMocks()
  setAccessToken('mine')
  answers('PK a spreadsheet')
})

test('the access token goes to our own server only', async () => {
  await downloadFile({ url: '/v1/system/grouponGoodsMaster/downloadTemplate' })
  expect(sent()).toMatchObject({
    url: `${config.baseUrl}/v1/system/grouponGoodsMaster/downloadTemplate`,
    headers: { Authorization: 'Bearer mine' },
  })
  await downloadFile({ url: `${config.baseUrl}/x`, header: { Authorization: 'theirs', empty: undefined } })
  expect(sent().headers).toEqual({ Authorization: 'theirs' })
  for (const url of ['HTTPS://files.example.com/a.xlsx', `${new URL(config.baseUrl).origin}.example.com/a.xlsx`]) {
    await downloadFile({ url })
    expect(sent().url).toBe(url)
    expect(sent().headers).toEqual({})
  }
})

test('a refusal is not kept as the user’s file', async () => {
  answers(JSON.stringify({ code: 500, success: false, message: '没有导出权限' }))
  await expect(downloadFile({ url: '/export', fileName: '商品模板.xlsx' })).rejects.toThrow('没有导出权限')
  expect(keepDocument).not.toHaveBeenCalled()
  expect(fileOf(written)).toBeUndefined()
  expect(overlayTexts.value).toEqual([])
})

test.each<[string, { status: number; content?: string }]>([
  ['the status', { status: 401 }],
  ['an envelope', { status: 200, content: '{"code":401,"success":false}' }],
])('a workbook is asked for once more with a new token when %s refuses the old one', async (_, refused) => {
  setRefreshToken('refresh')
  vi.stubGlobal('fetch', async () => Response.json({ success: true, data: { accessToken: 'new' } }))
  vi.mocked(download).mockImplementation(async ({ headers, fileName }) => {
    const { status, content } = headers?.Authorization === 'Bearer new' ? { status: 200, content: 'PK' } : refused // prettier-ignore
    return { status, file: content ? registerFile(new Blob([content]), fileName) : undefined }
  })
  expect(await downloadFile({ url: '/export', fileName: '订单.xlsx' })).toMatchObject({ fileName: '订单.xlsx' })
})

test('names are cleaned, statuses are told', async () => {
  expect(await downloadFile({ url: '/x', fileName: '订单/12:30.xlsx' })).toMatchObject({ fileName: '订单_12_30.xlsx' })
  expect(await downloadFile({ url: '/files/%E6%A8%A1%E6%9D%BF.xlsx?v=2' })).toMatchObject({ fileName: '模板.xlsx' })
  answers('', 404)
  await expect(downloadFile({ url: '/x' })).rejects.toThrow('下载失败，状态码：404')
})

test('a lost connection is tried once more', async () => {
  vi.useFakeTimers()
  vi.mocked(download).mockRejectedValueOnce(new Error('网络中断'))
  const saved = downloadFile({ url: '/x', method: 'post', data: { id: 1 } })
  await vi.advanceTimersByTimeAsync(3000)
  vi.useRealTimers()
  await expect(saved).resolves.toMatchObject({ status: 200 })
  expect(sent()).toMatchObject({ method: 'POST', body: '{"id":1}' })
})
