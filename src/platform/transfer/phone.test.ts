// @vitest-environment happy-dom
import 'fake-indexeddb/auto'
import { FileTransfer, type ProgressStatus } from '@capacitor/file-transfer'
import { expect, test, vi } from 'vitest'
import { registerFile } from '../files'
import { TransportError } from '../http'
import { upload } from './phone'

vi.mock('@capacitor/file-transfer', () => ({ FileTransfer: { uploadFile: vi.fn(), addListener: vi.fn() } }))

test('an upload counts from its copying on, evenly and never back', async () => {
  const url = 'https://files.example.com/upload'
  let tell: (state: ProgressStatus) => void = () => {}
  vi.mocked(FileTransfer.addListener).mockImplementation(async (_, listener) => {
    tell = listener as typeof tell
    return { remove: async () => {} }
  })
  const seen: number[] = []
  vi.mocked(FileTransfer.uploadFile).mockImplementation(async () => {
    expect(seen.length).toBeGreaterThan(2)
    const state = { type: 'upload', url, contentLength: 1000, lengthComputable: true } as const
    tell({ ...state, bytes: 0 })
    tell({ ...state, bytes: 500 })
    tell({ ...state, bytes: 300, contentLength: 0, lengthComputable: false })
    tell({ ...state, bytes: 1000 })
    return { bytesSent: 1000, responseCode: '200', response: 'ok', headers: {} }
  })
  const { path } = registerFile(new Blob([new Uint8Array(3_000_000)]), '片段.mp4')
  const onProgress = ({ loaded, total }: { loaded: number; total: number }) => void seen.push(loaded / total)
  expect(await upload({ url, path, name: 'file', timeout: 1000, onProgress })).toEqual({ status: 200, text: 'ok' })

  expect(seen[0]).toBeGreaterThan(0)
  expect(seen).toEqual([...seen].sort((a, b) => a - b))
  expect(seen[seen.length - 1]).toBe(1)
})

test.each([
  ['an upload that nobody answered may have arrived', 'OS-PLUG-FLTR-0008', true],
  ['a file that is gone was never sent', 'OS-PLUG-FLTR-0007', false],
])('%s', async (_, code, mayHaveArrived) => {
  vi.mocked(FileTransfer.uploadFile).mockRejectedValue(Object.assign(new Error('failed'), { code }))
  const sending = upload({ url: 'https://files.example.com/upload', path: 'file:///x', name: 'file', timeout: 1000 })
  const reason = await sending.catch((error) => error)
  expect(reason instanceof TransportError).toBe(mayHaveArrived)
})
