import { watch } from 'vue'
import { pages } from './pages'
import { appShown } from './platform/app'
import { followLostPictures } from './platform/lostPictures'
import { readClipboard, writeClipboard } from './platform/clipboard'
import { onAppEvent } from './platform/events'
import { fitAboveKeyboard } from './platform/keyboard'
import { followNewVersion } from './platform/newVersion'
import { clearNotifications, onNotificationTap } from './platform/notifications'
import { followEdgeSwipe, openRoute, pagePath } from './platform/page'
import { applyIosSoftInputFix, keepClearOfStatusBar, leaveFullscreen } from './platform/screen'
import { getAccessToken } from './stores/session'
import { myId } from './stores/user'
import { checkLatestNotice } from './utils/appNotice'
import { checkAppUpdate } from './utils/appVersionUpdate'
import { startHeartbeat, stopHeartbeat } from './utils/heartbeat'
import { openNotifiedPage } from './utils/openNotifiedPage'
import { checkNotificationPermission } from './utils/setting'
import { parseShareCommand } from './utils/shareCommand'
import { startSession } from './utils/signIn'

/** What runs once the first page is on its way. */
export function launch() {
  void keepClearOfStatusBar()
  void applyIosSoftInputFix()
  fitAboveKeyboard()
  followEdgeSwipe()
  followLostPictures()
  void onNotificationTap(openNotifiedPage)

  onAppEvent('login', startHeartbeat)
  onAppEvent('logout', stopHeartbeat)
  watch(appShown, (shown) => (shown ? comeToFront() : stopHeartbeat()), { immediate: true })

  if (getAccessToken()) void startSession()
  void checkNotificationPermission()
  void checkAppUpdate()
  void checkLatestNotice()
  if (__PHONE__) watch(myId, offerUnfinished, { immediate: true })
  else followNewVersion()
}

async function offerUnfinished(me: string) {
  if (me) await (await import('./composables/offerUnfinishedPosts')).offerUnfinishedPosts(me)
}

function comeToFront() {
  startHeartbeat()
  void leaveFullscreen()
  void clearNotifications()
  void openSharedPage()
}

let looking = false

/** A command on the clipboard opens its page once; one that can't be opened stays there. */
async function openSharedPage() {
  if (looking) return
  looking = true
  try {
    const command = parseShareCommand(await readClipboard())
    if (!command || !pages.get(pagePath(command.url))?.shareable) return
    await openRoute(command.url)
    await writeClipboard('')
  } catch (error) {
    console.warn('The shared page was not opened', error)
  } finally {
    looking = false
  }
}
