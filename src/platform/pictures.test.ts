// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { chooseFiles, type LocalFile } from './files'
import { overlayTexts } from './messages'
import { chooseVideo } from './pictures'

vi.mock('./files', () => ({ chooseFiles: vi.fn() }))
vi.mock('./place', () => ({ withoutPlace: async (file: LocalFile) => file }))

test('nothing can be touched while the phone reads a video', async () => {
  vi.useFakeTimers()
  vi.mocked(chooseFiles).mockResolvedValue([{ path: 'film', name: 'film.mp4', size: 1 }])
  const choosing = chooseVideo({ sources: ['album'] })
  await vi.advanceTimersByTimeAsync(4000)
  expect(overlayTexts.value).toHaveLength(1)
  await vi.runAllTimersAsync()
  expect(await choosing).toMatchObject({ path: 'film', duration: 0 })
  expect(overlayTexts.value).toEqual([])
})
