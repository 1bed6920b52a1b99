import { expect, test, vi } from 'vitest'
import { uploadToFileService } from '@/api/upload'
import { stack, type PageEntry } from '@/platform/page/stack'
import { uploadPhoto } from './uploadPhoto'

const leave = () => void stack.pop()
let whileShrinking = () => {}

vi.mock('./pickImages', () => ({ pickImages: async () => [{ path: 'photo' }] }))
vi.mock('@/platform/shrinkPicture', () => ({
  shrinkPicture: async () => {
    whileShrinking()
    return { path: 'small' }
  },
}))
vi.mock('@/api/upload', () => ({ uploadToFileService: vi.fn() }))

test('who has left the page hears nothing of their photo, and sends none that had not begun to go', async () => {
  const upload = vi.mocked(uploadToFileService).mockRejectedValue('请求超时')
  stack.push({} as PageEntry)
  await expect(uploadPhoto()).rejects.toBe('请求超时')

  upload.mockImplementationOnce(async () => {
    leave()
    throw '请求超时'
  })
  expect(await uploadPhoto()).toBeUndefined()

  stack.push({} as PageEntry)
  upload.mockClear()
  whileShrinking = leave
  expect(await uploadPhoto()).toBeUndefined()
  expect(upload).not.toHaveBeenCalled()
})
