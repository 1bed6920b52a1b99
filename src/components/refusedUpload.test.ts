// @vitest-environment happy-dom
import { h } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import MyUploadImg from '@/components/MyUploadImg/MyUploadImg.vue'
import ReleaseMedia from '@/components/ReleaseMedia/ReleaseMedia.vue'
import ReleaseVideo from '@/components/ReleaseVideo/ReleaseVideo.vue'
import { toastInTurn, toastText } from '@/platform/messages'
import { uploadToFileService } from '@/api/upload'
import { mountOnPage } from '@/platform/page/mountOnPage'
import { stack, type PageEntry } from '@/platform/page/stack'
import { shrinkPicture } from '@/platform/shrinkPicture'
import { wait } from '@/platform/wait'

const refused = '内容含有违规信息'
const file = { path: 'local', name: 'a', size: 1, duration: 1 }
const choose = vi.hoisted(() => vi.fn())

vi.mock('@/utils/pickImages', () => ({ pickImages: async () => [await choose()].flat() }))
vi.mock('@/platform/shrinkPicture', () => ({ shrinkPicture: vi.fn(async () => file) }))
vi.mock('@/platform/pictures', () => ({ chooseVideo: choose }))
vi.mock('@/api/upload', () => ({
  uploadToFileService: vi.fn(async () => {
    toastInTurn(refused)
    throw refused
  }),
}))

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  choose.mockResolvedValue(file)
})
afterEach(async () => {
  // Until all has been said.
  await vi.runAllTimersAsync()
  vi.useRealTimers()
})

const forms = [
  ['a picture', () => h(MyUploadImg, { failedText: '头像上传失败' })],
  ['several pictures', () => h(ReleaseMedia)],
  ['a video', () => h(ReleaseVideo)],
] as const

it.each(forms)('says first why %s was refused', async (_, draw) => {
  mountOnPage(draw).querySelector('button')!.click()
  await vi.waitFor(() => expect(toastText.value).not.toBe(''))
  await vi.advanceTimersByTimeAsync(1)
  expect(toastText.value).toBe(refused)
})

it.each(forms)('sends %s nowhere whose page was left before it was ready', async (_, draw) => {
  stack.push({} as PageEntry)
  choose.mockImplementation(async () => {
    stack.pop()
    return file
  })
  mountOnPage(draw).querySelector('button')!.click()
  await vi.advanceTimersByTimeAsync(1000)
  expect(choose).toHaveBeenCalledOnce()
  expect(shrinkPicture).not.toHaveBeenCalled()
  expect(uploadToFileService).not.toHaveBeenCalled()
})

it('lets a form wait for its picture from the choice on', async () => {
  const steps: unknown[] = []
  vi.mocked(shrinkPicture).mockImplementationOnce(async () => (steps.push('made smaller'), file))
  const follow = (isUploading: boolean) => void steps.push(isUploading)
  mountOnPage(() => h(MyUploadImg, { inPlace: true, 'onUpdate:uploading': follow }))
    .querySelector('button')!
    .click()
  await vi.advanceTimersByTimeAsync(1)
  expect(steps).toEqual([true, 'made smaller', false])
})

it('begins no further photo for who has left', async () => {
  stack.push({} as PageEntry)
  choose.mockResolvedValue(Array(9).fill(file))
  vi.mocked(uploadToFileService).mockImplementation(async () => {
    await wait(1000)
    stack.pop()
    return { code: 200, success: true, message: '', data: 'a' }
  })
  mountOnPage(() => h(ReleaseMedia))
    .querySelector('button')!
    .click()
  await vi.advanceTimersByTimeAsync(9000)
  expect(uploadToFileService).toHaveBeenCalledTimes(3)
})
