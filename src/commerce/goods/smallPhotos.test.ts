// @vitest-environment happy-dom
import { h } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import type { Goods } from '@/api/goods'
import { uploadToFileService } from '@/api/upload'
import CoverPicker from '@/components/ReleaseVideo/CoverPicker.vue'
import { mountOnPage } from '@/platform/page/mountOnPage'
import ListingHead from '../listings/ListingHead.vue'
import GoodsHead from './GoodsHead.vue'
import { usualFigures } from './figures'
import { uploadPicture } from './uploadPicture'

const photo = { path: 'as the camera wrote it', name: 'a.jpg', size: 12_000_000 }

vi.mock('@/utils/pickImages', () => ({ pickImages: async () => [photo] }))
vi.mock('@/platform/shrinkPicture', () => ({ shrinkPicture: async () => ({ path: 'small', name: 'a.jpg', size: 1 }) }))
vi.mock('@/api/upload', () => ({ uploadToFileService: vi.fn(async () => ({ data: '/a.jpg' })) }))

beforeEach(() => vi.mocked(uploadToFileService).mockClear())

const tap = (draw: Parameters<typeof mountOnPage>[0], label: string) => () =>
  Array.from(mountOnPage(draw).querySelectorAll('button'))
    .find((button) => (button.getAttribute('aria-label') ?? button.textContent) === label)!
    .click()

it.each([
  ['a card of the shelf', uploadPicture],
  [
    'the editor of a goods',
    tap(
      () => h(GoodsHead, { goods: {} as Goods, figures: usualFigures, namePlaceholder: '', name: '', pictures: [] }),
      '添加图片',
    ),
  ],
  ['a shop', tap(() => h(ListingHead, { placeholder: '', files: [], title: '', tags: [] }), '添加图片')],
  ['the cover of a video', tap(() => h(CoverPicker, { candidates: [] }), '相册')],
])('%s gets its photo as a phone shows it', async (_, choose) => {
  await choose()
  await vi.waitFor(() => expect(uploadToFileService).toHaveBeenCalledOnce())
  expect(vi.mocked(uploadToFileService).mock.lastCall![0]).toMatchObject({ filePath: 'small', again: true })
})
