import { platformName } from '@/platform/device'
import { askDialog } from '@/platform/messages'
import {
  areNotificationsEnabled,
  openNotificationSettings,
  readNotificationPermission,
  requestNotificationPermission,
} from '@/platform/notifications'
import { wait } from '@/platform/wait'

/** True when notifications are allowed. When they are not, the user is offered the system's settings. */
export async function checkNotificationPermission(): Promise<boolean> {
  const platform = platformName()
  if (platform === 'web') return false
  const permission = await (platform === 'ios' ? iosPermission() : androidPermission())
  if (permission === 'denied') void promptNotificationSettings()
  return permission === 'authorized'
}

/** Between two questions: nobody wants the next one at once. */
const breath = 800

async function iosPermission() {
  try {
    const permission = await readNotificationPermission()
    if (permission !== 'not determined') return permission
    if (await requestNotificationPermission()) return 'authorized'
    await wait(breath)
    return 'denied'
  } catch {
    return 'denied'
  }
}

const androidPermission = async () =>
  (await requestNotificationPermission().catch(areAndroidNotificationsEnabled)) ? 'authorized' : 'denied'

/** True as well when nobody can tell: nobody is bothered on a guess. */
export const areAndroidNotificationsEnabled = () => areNotificationsEnabled().catch(() => true)

let prompted = false

export async function promptNotificationSettings() {
  if (prompted) return
  prompted = true
  const { confirm } = await askDialog({
    title: '开启通知权限',
    text: '为了不错过订单、消息和系统提醒，请开启系统通知权限',
    cancelText: '暂不开启',
    confirmText: '去设置',
  })
  setTimeout(() => (prompted = false), breath)
  if (confirm) await openNotificationSettings()
}
