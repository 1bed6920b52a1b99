import { LocalNotifications } from '@capacitor/local-notifications'
import { expect, test, vi } from 'vitest'
import { writeNativeFile } from './nativeFiles'
import { clearNotifications, postNotification } from './phoneNotification'
import { storage } from './storage'

const plugin = vi.hoisted(() => ({
  schedule: vi.fn(async () => ({})),
  removeDeliveredNotifications: vi.fn(async () => {}),
  removeAllDeliveredNotifications: vi.fn(async () => {}),
}))
vi.mock('@capacitor/local-notifications', () => ({ LocalNotifications: plugin }))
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

/** What the phone shows, by ids, and all ids that it was ever given. */
function watchTray() {
  const tray = new Map<number, string>()
  const ids = new Set<number>()
  schedule.mockImplementation(async ({ notifications }) => {
    for (const { id, body } of notifications) {
      ids.add(id)
      tray.set(id, body)
    }
    return { notifications }
  })
  vi.mocked(LocalNotifications.removeDeliveredNotifications).mockImplementation(async ({ notifications }) => {
    for (const { id } of notifications) tray.delete(id)
  })
  vi.mocked(LocalNotifications.removeAllDeliveredNotifications).mockImplementation(async () => tray.clear())
  return { ids, shown: () => [...tray.values()] }
}

test('each page keeps its newest notification, also beside one that waits for its picture, and none once the app is opened', async () => {
  const { ids, shown } = watchTray()
  const write = (address: string, text: string, icon?: string) =>
    postNotification({ ...message, text, icon, page: { address, userId: '1' } })

  let bringPicture: (url: string) => void
  const holdPicture = () =>
    vi.mocked(writeNativeFile).mockReturnValueOnce(new Promise((resolve) => (bringPicture = resolve)))
  holdPicture()
  const waiting = write('/chat', '在吗', message.icon)
  await Promise.all([write('/chat', '在吗在吗'), write('/group', '出发'), write('/chat', '在不在')])
  bringPicture!('file:///icon.png')
  await waiting
  expect(shown()).toEqual(['出发', '在不在'])
  // A tap counts once for each id.
  expect(ids.size).toBe(3)

  vi.resetModules()
  vi.doMock('./storage', () => ({ storage }))
  const restarted = await import('./phoneNotification')
  await restarted.postNotification({
    ...message,
    text: '人呢',
    icon: undefined,
    page: { address: '/chat', userId: '1' },
  })
  expect(shown()).toEqual(['出发', '人呢'])

  holdPicture()
  const late = write('/chat', '算了', message.icon)
  await clearNotifications()
  bringPicture!('file:///icon.png')
  await late
  expect(shown()).toEqual([])
  await write('/chat', '晚安')
  expect(shown()).toEqual(['晚安'])

  holdPicture()
  const read = write('/chat?userID=1', '早', message.icon)
  await write('/chat?userID=11', '早安')
  await clearNotifications('/chat?userID=1&followed=1')
  bringPicture!('file:///icon.png')
  await read
  expect(shown()).toEqual(['晚安', '早安'])
})

test('each piece of news stands beside the others, rings once in a burst, and the oldest make room', async () => {
  vi.useFakeTimers()
  const { ids, shown } = watchTray()
  await clearNotifications()
  const tell = (text: string) =>
    postNotification({
      ...message,
      text,
      icon: undefined,
      page: { address: '/system', userId: '1' },
      standsAlone: true,
    })
  await Promise.all(['轮到您的34号了', '已发货', '已发货', '已发货'].map(tell))
  expect(shown()).toEqual(['轮到您的34号了', '已发货'])
  expect(ids.size).toBe(2)

  vi.advanceTimersByTime(61_000)
  await tell('已发货')
  expect([ids.size, ...shown()]).toEqual([3, '轮到您的34号了', '已发货'])
  for (let order = 1; order < 20; order++) await tell(`${order}号订单已退款`)
  expect(shown()).toHaveLength(20)
  expect(shown()).not.toContain('轮到您的34号了')
})
