import { CapacitorHttp } from '@capacitor/core'
import { FileTransfer } from '@capacitor/file-transfer'
import { Filesystem } from '@capacitor/filesystem'
import { beforeEach, expect, test, vi } from 'vitest'
import { toast } from '@/platform/messages'
import { download } from '@/platform/transfer'
import { downloadFile } from './downloadFile'

/** One character for each byte. */
const disk = vi.hoisted(() => new Map<string, string>())

/** As the phone's own half does: text needs its encoding, everything else is base64, and only text gets through. */
vi.mock('@capacitor/filesystem', () => {
  const read = (path: string) => {
    const content = disk.get(path)
    if (!content) throw new Error(`'${path}' does not exist.`)
    return content
  }
  return {
    Directory: { Documents: 'DOCUMENTS' },
    Encoding: { UTF8: 'utf8' },
    Filesystem: {
      requestPermissions: async () => ({ publicStorage: 'granted' }),
      mkdir: async () => {},
      getUri: async ({ path }: { path: string }) => ({ uri: path }),
      stat: async ({ path }: { path: string }) => ({ size: read(path).length }),
      readFile: async ({ path }: { path: string }) => ({ data: btoa(read(path)) }),
      deleteFile: async ({ path }: { path: string }) => void (read(path) && disk.delete(path)),
      async writeFile({ path, data, encoding }: { path: string; data: unknown; encoding?: 'utf8' }) {
        if (typeof data !== 'string') throw new Error("The 'writeFile' input parameters aren't valid.")
        disk.set(path, encoding ? String.fromCharCode(...new TextEncoder().encode(data)) : atob(data))
      },
    },
  }
})
vi.mock('@capacitor/core', () => ({ CapacitorHttp: { request: vi.fn() } }))
vi.mock('@capacitor/file-transfer', () => ({
  FileTransfer: { downloadFile: vi.fn(), addListener: async () => ({ remove: async () => {} }) },
}))
vi.mock('@/platform/device', () => ({ platformName: () => 'android' }))
vi.mock('@/platform/messages', async (original) => ({ ...(await original<object>()), toast: vi.fn() }))

const answer = (data: unknown) =>
  vi.mocked(CapacitorHttp.request).mockResolvedValueOnce({ status: 200, data, headers: {}, url: '' })

beforeEach(() => {
  vi.stubGlobal('__PHONE__', true)
  disk.clear()
})

test('each export stands beside the one before, and a refused one takes nothing along', async () => {
  const exportOrders = () => downloadFile({ url: '/export', method: 'POST', fileName: '订单数据.xlsx' })
  answer(btoa('PK first'))
  await exportOrders()
  answer(btoa('PK second'))
  expect(await exportOrders()).toMatchObject({ fileName: '订单数据 (1).xlsx', filePath: 'PL/订单数据 (1).xlsx' })
  expect(toast).toHaveBeenLastCalledWith('文件已保存：/Documents/PL/订单数据 (1).xlsx', 3000)

  answer({ code: 500, success: false, message: '没有导出权限' })
  await expect(exportOrders()).rejects.toThrow('没有导出权限')
  expect(Object.fromEntries(disk)).toEqual({ 'PL/订单数据.xlsx': 'PK first', 'PL/订单数据 (1).xlsx': 'PK second' })
  expect(CapacitorHttp.request).toHaveBeenCalledTimes(3)
})

test('half a file from a lost line does not stay beside the whole one', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  const write = (text: string) => async (options: { path: string }) => {
    disk.set(options.path, text)
    if (text === 'PK') throw new Error('connection lost')
    return options
  }
  vi.mocked(FileTransfer.downloadFile).mockImplementationOnce(write('PK')).mockImplementationOnce(write('PK whole'))
  const saved = downloadFile({ url: '/template', fileName: '商品模板.xlsx' })
  await vi.waitFor(() => expect(vi.getTimerCount()).toBe(1))
  await vi.advanceTimersByTimeAsync(3000)
  vi.useRealTimers()
  await saved
  expect(Object.fromEntries(disk)).toEqual({ 'PL/商品模板.xlsx': 'PK whole' })
})

test('a disk that takes nothing is given up, and nothing is asked of the server', async () => {
  vi.mocked(FileTransfer.downloadFile).mockClear()
  const write = vi.spyOn(Filesystem, 'writeFile').mockRejectedValue(new Error('No space left on device'))
  const request = { url: '/template', fileName: '商品模板.xlsx', keep: { as: 'document', folder: 'PL' } } as const
  await expect(download(request)).rejects.toThrow('No space left on device')
  expect(FileTransfer.downloadFile).not.toHaveBeenCalled()
  write.mockRestore()
})
