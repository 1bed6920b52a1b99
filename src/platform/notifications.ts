export interface LocalNotification {
  title: string
  text: string
  icon?: string
}

/** Posts a notification of this phone's own, with the system's sound. Without the permission nothing is shown. */
export async function notify({ title, text, icon }: LocalNotification): Promise<void> {
  if (__PHONE__) {
    const { LocalNotifications } = await import('@capacitor/local-notifications')
    const id = Date.now() % 2 ** 31
    await LocalNotifications.schedule({ notifications: [{ id, title, body: text }] })
  } else if (globalThis.Notification?.permission === 'granted') {
    new Notification(title, { body: text, icon })
  }
}
