/*
 * Checks which file names `pickImages` accepts, and that one refused file refuses the whole choice
 * with a toast.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { toastText } from '@/platform/messages'
import { chooseImages } from '@/platform/pictures'
import { pickImages } from './pickImages'

vi.mock('@/platform/pictures', () => ({ chooseImages: vi.fn() }))
vi.mock('./iosMediaPicker', () => ({ exitIosFullscreen: vi.fn() }))

// The toast text outlives a test, so it is emptied first.
beforeEach(() => void (toastText.value = ''))

test.each([
  [['a.png', 'b.JPG', 'c.heic'], true],
  [['a.png', 'b.Png'], false],
  [['a.png', 'b.pdf'], false],
  [['blob:1#png'], false],
])('%s are taken: %s', async (names, taken) => {
  // The name is repeated in the path because the extension is read from there.
  const files = names.map((name) => ({ path: `blob:1#${name}`, name, size: 1 }))
  vi.mocked(chooseImages).mockResolvedValue(files)
  expect(await pickImages()).toEqual(taken ? files : undefined)
  expect(toastText.value).toBe(taken ? '' : '请上传png或jpg,jpeg格式的图片')
})
