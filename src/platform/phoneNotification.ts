import { LocalNotifications } from '@capacitor/local-notifications'
import { platformName } from './device'
import { writeNativeFile } from './nativeFiles'
import type { LocalNotification, NotifiedPage } from './notifications'
import { fetchFile } from './saveMedia'
import { storage } from './storage'
import { wait } from './wait'

/** No message waits longer for its sender's picture. */
const picturePatience = 3000

let lastId = 0
/** Of two notifications with one id the phone shows the later. Android takes 31 bits. */
const nextId = () => (lastId = Math.max(lastId + 1, Date.now())) % 2 ** 31

export async function postNotification({ title, text, icon, page }: LocalNotification) {
  // Without a sound iPhones stay silent; a name that no file has stands for the system's own.
  const notification = { id: nextId(), title, body: text, sound: 'default', extra: page }
  const url = icon && (await pictureFile(icon))
  if (url) {
    const shown = { ...notification, attachments: [{ id: 'icon', url }] }
    const posted = await LocalNotifications.schedule({ notifications: [shown] }).catch(() => undefined)
    if (posted) return
  }
  await LocalNotifications.schedule({ notifications: [notification] })
}

/** iPhones show a picture from a file; Android only what is part of the app, and both show the app's own icon anyway. */
function pictureFile(address: string) {
  if (platformName() !== 'ios' || !/^https?:/.test(address)) return undefined
  const saved = fetchFile(address).then((file) => writeNativeFile(file, 'notifications'))
  return Promise.race([saved, wait(picturePatience)]).catch(() => undefined)
}

const tappedKey = 'tappedNotifications'

export function followTaps(open: (page: NotifiedPage) => unknown) {
  void LocalNotifications.addListener('localNotificationActionPerformed', ({ notification: { id, extra } }) => {
    // When Android has ended the app and brings it back, it hands over again the tap that once started it.
    const tapped = storage.get<number[]>(tappedKey) ?? []
    if (tapped.includes(id)) return
    storage.set(tappedKey, [...tapped, id].slice(-20))
    open(extra)
  })
}
