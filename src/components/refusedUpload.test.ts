// @vitest-environment happy-dom
import { h } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import MyUploadImg from '@/components/MyUploadImg/MyUploadImg.vue'
import ReleaseVideo from '@/components/ReleaseVideo/ReleaseVideo.vue'
import { toastInTurn, toastText } from '@/platform/messages'
import { mountOnPage } from '@/platform/page/mountOnPage'

const refused = '内容含有违规信息'
const file = { path: 'local', name: 'a', size: 1, duration: 1 }

vi.mock('@/utils/pickImages', () => ({ pickImages: async () => [file] }))
vi.mock('@/platform/shrinkPicture', () => ({ shrinkPicture: async () => file }))
vi.mock('@/platform/pictures', () => ({ chooseVideo: async () => file }))
vi.mock('@/api/upload', () => ({
  uploadToFileService: vi.fn(async () => {
    toastInTurn(refused)
    throw refused
  }),
}))

beforeEach(() => void vi.useFakeTimers())
afterEach(async () => {
  // Until all has been said.
  await vi.runAllTimersAsync()
  vi.useRealTimers()
})

it.each([
  ['a picture', () => h(MyUploadImg, { failedText: '头像上传失败' })],
  ['a video', () => h(ReleaseVideo)],
])('says first why %s was refused', async (_, draw) => {
  mountOnPage(draw).querySelector('button')!.click()
  await vi.waitFor(() => expect(toastText.value).not.toBe(''))
  await vi.advanceTimersByTimeAsync(1)
  expect(toastText.value).toBe(refused)
})
