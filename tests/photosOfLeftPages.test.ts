// @vitest-environment happy-dom
import { createApp, type Component } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { uploadToFileService } from '@/api/upload'
import DetailEditor from '@/commerce/listings/DetailEditor.vue'
import MyUploadImg from '@/components/MyUploadImg/MyUploadImg.vue'
import { stack, type PageEntry } from '@/platform/page/stack'
import { cropImage } from '@/platform/pictures'
import { changeGroupPicture } from '@/pages/message/changeGroupPicture'

let leave = () => {}
const photo = { path: 'photo', name: 'photo.jpg', size: 12_000_000 }

vi.mock('@/utils/pickImages', () => ({ pickImages: async () => [photo] }))
vi.mock('@/platform/shrinkPicture', () => ({
  shrinkPicture: vi.fn(async () => {
    leave()
    return { ...photo, size: 1 }
  }),
}))
vi.mock('@/platform/pictures', () => ({ cropImage: vi.fn(async () => photo) }))
vi.mock('@/api/upload', () => ({ uploadToFileService: vi.fn(async () => ({ data: '/photo.jpg' })) }))

beforeEach(() => void stack.splice(0, stack.length, {} as PageEntry))

const tap = (component: Component, props: Record<string, unknown>) => async () => {
  const app = createApp(component, props)
  const button = app.mount(document.createElement('div')).$el.parentElement.querySelector('button')
  const closePage = leave
  leave = () => (closePage(), app.unmount())
  await expect.poll(() => button.disabled).toBe(false)
  button.click()
}

test.each([
  ['a group', () => changeGroupPicture('1')],
  ['a box', tap(MyUploadImg, { croppable: true })],
  ['a description', tap(DetailEditor, { modelValue: '' })],
])('the photo for %s goes nowhere once its page is left while it is made smaller', async (_, choose) => {
  const left = new Promise<void>((resolve) => (leave = () => (stack.pop(), resolve())))
  await choose()
  await left
  await new Promise((settled) => setTimeout(settled))
  expect(cropImage).not.toHaveBeenCalled()
  expect(uploadToFileService).not.toHaveBeenCalled()
})
