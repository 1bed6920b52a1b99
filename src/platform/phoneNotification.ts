import { LocalNotifications } from '@capacitor/local-notifications'
import { createQueue } from './createQueue'
import { platformName } from './device'
import { writeNativeFile } from './nativeFiles'
import { leadsTo, placeOf } from './notificationPlace'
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
/** Those up to here were asked for before the user last opened the app, or the page of this address. */
const seenUntil = new Map<string | undefined, number>()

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
    // While it waited for its picture a later one was shown, or the app or its page was opened.
    const isSeen = [...seenUntil].some(([address, until]) => number <= until && leadsTo(place, address))
    if (number <= former + burst || isSeen) return
    const newest = Object.entries(others).sort(([, one], [, other]) => other - one)
    const gone = newest.splice(mostShown - 1).map(([, oldest]) => oldest)
    if (former) gone.push(former)
    storage.set(shownKey, { ...Object.fromEntries(newest), [place]: number })
    await takeAway(gone)
    if (url) {
      const shown = { ...notification, attachments: [{ id: 'icon', url }] }
      const posted = await LocalNotifications.schedule({ notifications: [shown] }).catch(() => undefined)
      if (posted) return
    }
    await LocalNotifications.schedule({ notifications: [notification] })
  })
}

async function takeAway(numbers: number[]) {
  const notifications = numbers.map((one) => ({ id: idOf(one), title: '', body: '' }))
  if (numbers.length) await LocalNotifications.removeDeliveredNotifications({ notifications })
}

/** All of them, or those that lead to one page, also while they are still on their way. */
export function clearNotifications(address?: string) {
  seenUntil.set(address, lastNumber)
  return inTurn(() => {
    const shown = Object.entries(readShown())
    storage.set(shownKey, Object.fromEntries(shown.filter(([place]) => !leadsTo(place, address))))
    if (!address) return LocalNotifications.removeAllDeliveredNotifications()
    return takeAway(shown.filter(([place]) => leadsTo(place, address)).map(([, number]) => number))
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
