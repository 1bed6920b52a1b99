import { LocalNotifications } from '@capacitor/local-notifications'
import { createQueue } from './createQueue'
import { platformName } from './device'
import { writeNativeFile } from './nativeFiles'
import { placeOf } from './notificationPlace'
import type { LocalNotification, NotifiedPage } from './notifications'
import { fetchFile } from './saveMedia'
import { storage } from './storage'
import { wait } from './wait'

/** No message waits longer for its sender's picture. */
const picturePatience = 3000

const shownKey = 'shownNotifications'
/** The number of the notification at each place. Android doesn't tell it, and they outlive the app. */
const readShown = () => storage.get<Record<string, number>>(shownKey) ?? {}

/** Android shows 25 to 50 of an app, and none that comes later: the oldest make room. */
const mostShown = 20

/** Numbers rise, also from one start to the next. They are the time, unless two came at once. */
let lastNumber = Math.max(0, ...Object.values(readShown()))
/** Those up to here were asked for before the user last opened the app. */
let seenUntil = 0

/** Android takes 31 bits. A tap counts once for each id, so a later notification never has that of a former one. */
const idOf = (number: number) => number % 2 ** 31

const inTurn = createQueue()

export async function postNotification(given: LocalNotification) {
  const { title, text, icon, page } = given
  const { place, burst } = placeOf(given)
  const number = (lastNumber = Math.max(lastNumber + 1, Date.now()))
  // Without a sound iPhones stay silent; a name that no file has stands for the system's own.
  const notification = { id: idOf(number), title, body: text, sound: 'default', extra: page }
  const url = icon && (await pictureFile(icon))

  await inTurn(async () => {
    const { [place]: former = 0, ...others } = readShown()
    // While it waited for its picture a later one was shown, or the app was opened.
    if (number <= former + burst || number <= seenUntil) return
    const newest = Object.entries(others).sort(([, one], [, other]) => other - one)
    const gone = newest.splice(mostShown - 1).map(([, oldest]) => oldest)
    if (former) gone.push(former)
    storage.set(shownKey, { ...Object.fromEntries(newest), [place]: number })
    if (gone.length) {
      await LocalNotifications.removeDeliveredNotifications({
        notifications: gone.map((one) => ({ id: idOf(one), title: '', body: '' })),
      })
    }
    if (url) {
      const shown = { ...notification, attachments: [{ id: 'icon', url }] }
      const posted = await LocalNotifications.schedule({ notifications: [shown] }).catch(() => undefined)
      if (posted) return
    }
    await LocalNotifications.schedule({ notifications: [notification] })
  })
}

/** Also those that are still on their way. */
export function clearNotifications() {
  seenUntil = lastNumber
  return inTurn(() => {
    storage.remove(shownKey)
    return LocalNotifications.removeAllDeliveredNotifications()
  })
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
