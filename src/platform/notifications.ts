import { askDevicePanel } from './devicePanel'
import { toast } from './messages'
import { nativePlugin } from './nativePlugin'
import { leadsTo, placeOf } from './notificationPlace'

export interface LocalNotification {
  title: string
  text: string
  icon?: string
  page: NotifiedPage
  /** Tells of something else than the others that lead to the same page, so it takes none of them away. */
  standsAlone?: boolean
}

/** Where a tap on the notification leads, and whom it was meant for. */
export interface NotifiedPage {
  address: string
  userId: string
}

let openNotified: (page: NotifiedPage) => unknown = () => {}

/** Calls back for each tap on a notification, also for the one that has started the app. */
export async function onNotificationTap(open: typeof openNotified) {
  openNotified = open
  if (__PHONE__) (await import('./phoneNotification')).followTaps(open)
}

/** Those that this browser may still show, by their place, and since when. */
const shownInBrowser = new Map<string, { shown: Notification; since: number }>()

/** Who has the app in front of them sees there what is new: all go, or those that lead to the page of this address. */
export async function clearNotifications(address?: string) {
  if (__PHONE__) return (await import('./phoneNotification')).clearNotifications(address)
  for (const [place, { shown }] of shownInBrowser) {
    if (!leadsTo(place, address)) continue
    shown.close()
    shownInBrowser.delete(place)
  }
}

/**
 * Posts a notification of this phone's own, with the system's sound. It takes the place of the former one for the same
 * page, unless it `standsAlone`. Without the permission nothing is shown.
 */
export async function notify(notification: LocalNotification): Promise<void> {
  if (__PHONE__) {
    const { postNotification } = await import('./phoneNotification')
    await postNotification(notification)
  } else if (globalThis.Notification?.permission === 'granted') {
    const { title, text, icon, page } = notification
    const { place, burst } = placeOf(notification)
    const former = shownInBrowser.get(place)
    if (former && Date.now() - former.since < burst) return
    former?.shown.close()
    const shown = new Notification(title, { body: text, icon })
    shownInBrowser.set(place, { shown, since: Date.now() })
    shown.onclick = () => {
      window.focus()
      shown.close()
      openNotified(page)
    }
  }
}

type NotificationPermission = 'authorized' | 'not determined' | 'denied' | 'config error'

interface SettingsPlugin {
  /** The system's page for this app's notifications. */
  openNotificationSettings(): Promise<void>
}

const settings = /* @__PURE__ */ nativePlugin<SettingsPlugin>('PelluSettings')

const permissionNames = {
  granted: 'authorized',
  denied: 'denied',
  prompt: 'not determined',
  'prompt-with-rationale': 'not determined',
} as const

/** What the user has decided so far; nobody is asked. */
export async function readNotificationPermission(): Promise<NotificationPermission> {
  if (__PHONE__) {
    const { LocalNotifications } = await import('@capacitor/local-notifications')
    return permissionNames[(await LocalNotifications.checkPermissions()).display]
  }
  return askDevicePanel<NotificationPermission>({
    service: '通知权限',
    outcomes: [
      { label: '已允许', value: 'authorized' },
      { label: '还没问过', value: 'not determined' },
      { label: '已拒绝', value: 'denied' },
      { label: '未配置推送', value: 'config error' },
      { label: '读取失败', error: new Error('The permission can not be read') },
    ],
  })
}

/** Makes the system ask the user, where it still does; true when notifications are allowed then. */
export async function requestNotificationPermission(): Promise<boolean> {
  if (__PHONE__) {
    const { LocalNotifications } = await import('@capacitor/local-notifications')
    return (await LocalNotifications.requestPermissions()).display === 'granted'
  }
  return askDevicePanel<boolean>({
    service: '请求通知权限',
    outcomes: [
      { label: '允许', value: true },
      { label: '拒绝', value: false },
      { label: '请求失败', error: new Error('The permission can not be asked for') },
    ],
  })
}

export async function areNotificationsEnabled(): Promise<boolean> {
  if (!__PHONE__) {
    return askDevicePanel<boolean>({
      service: '系统通知开关',
      outcomes: [
        { label: '开', value: true },
        { label: '关', value: false },
      ],
    })
  }
  const { LocalNotifications } = await import('@capacitor/local-notifications')
  return (await LocalNotifications.areEnabled()).value
}

export async function openNotificationSettings(): Promise<void> {
  if (__PHONE__) await settings.call('openNotificationSettings')
  else toast('手机上会打开系统的通知设置')
}
