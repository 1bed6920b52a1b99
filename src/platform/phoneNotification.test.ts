import { LocalNotifications } from '@capacitor/local-notifications'
import { expect, test, vi } from 'vitest'
import { writeNativeFile } from './nativeFiles'
import { postNotification } from './phoneNotification'

vi.mock('@capacitor/local-notifications', () => ({ LocalNotifications: { schedule: vi.fn(async () => ({})) } }))
vi.mock('./device', () => ({ platformName: () => 'ios' }))
vi.mock('./nativeFiles', () => ({ writeNativeFile: vi.fn(async () => 'file:///icon.png') }))
vi.mock('./saveMedia', () => ({ fetchFile: async () => new File([], 'icon.png') }))

const schedule = vi.mocked(LocalNotifications.schedule)
const message = {
  title: '青柠汽水',
  text: '在吗',
  icon: 'https://files.example.com/1.png',
  page: { address: '', userId: '' },
}
const posted = () => schedule.mock.lastCall![0].notifications[0]

test('an iPhone gets a sound and the sender’s picture, and the message whatever becomes of the picture', async () => {
  await postNotification(message)
  expect(posted()).toMatchObject({ body: '在吗', sound: 'default', attachments: [{ url: 'file:///icon.png' }] })

  schedule.mockRejectedValueOnce(new Error('Unable to create attachment'))
  await postNotification(message)
  expect(posted()).not.toHaveProperty('attachments')

  vi.useFakeTimers()
  vi.mocked(writeNativeFile).mockReturnValueOnce(new Promise(() => {}))
  const late = postNotification(message)
  await vi.advanceTimersByTimeAsync(3000)
  await late
  expect(posted()).not.toHaveProperty('attachments')
  expect(schedule).toHaveBeenCalledTimes(4)
})

test('messages of one moment take no place from each other', async () => {
  schedule.mockClear()
  const burst = Array.from({ length: 20 }, () => postNotification({ ...message, icon: undefined }))
  await Promise.all(burst)
  expect(new Set(schedule.mock.calls.map(([{ notifications }]) => notifications[0]!.id)).size).toBe(20)
})
