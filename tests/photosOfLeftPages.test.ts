// @vitest-environment happy-dom
import { createApp, type Component } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { uploadToFileService } from '@/api/upload'
import DetailEditor from '@/commerce/listings/DetailEditor.vue'
import PaymentVoucherUpload from '@/commerce/orders/PaymentVoucherUpload.vue'
import MyUploadImg from '@/components/MyUploadImg/MyUploadImg.vue'
import { toastText } from '@/platform/messages'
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

beforeEach(() => {
  stack.splice(0, stack.length, {} as PageEntry)
  toastText.value = ''
})

const tap =
  (component: Component, props: Record<string, unknown>, selector = 'button') =>
  async () => {
    const app = createApp(component, props)
    const button = app.mount(document.createElement('div')).$el.parentElement.querySelector(selector)
    const closePage = leave
    leave = () => (closePage(), app.unmount())
    await expect.poll(() => button.disabled).toBe(false)
    button.click()
  }

test.each([
  ['a group', '头像未修改', () => changeGroupPicture('1')],
  ['an order', '付款凭证未上传', tap(PaymentVoucherUpload, {}, '.add')],
  ['a box', '', tap(MyUploadImg, { croppable: true })],
  ['a description', '', tap(DetailEditor, { modelValue: '' })],
])('the photo for %s goes nowhere once its page is left while it is made smaller', async (_, said, choose) => {
  const left = new Promise<void>((resolve) => (leave = () => (stack.pop(), resolve())))
  await choose()
  await left
  await new Promise((settled) => setTimeout(settled))
  expect(cropImage).not.toHaveBeenCalled()
  expect(uploadToFileService).not.toHaveBeenCalled()
  expect(toastText.value).toBe(said)
})
