import { watch } from 'vue'
import { appShown } from './platform/app'
import { hideBrokenPictures } from './platform/brokenPictures'
import { readClipboard, writeClipboard } from './platform/clipboard'
import { onAppEvent } from './platform/events'
import { fitAboveKeyboard } from './platform/keyboard'
import { followEdgeSwipe, openPage, pagePath } from './platform/page'
import { applyIosSoftInputFix, keepClearOfStatusBar, leaveFullscreen } from './platform/screen'
import { getAccessToken } from './stores/session'
import { checkLatestNotice } from './utils/appNotice'
import { checkAppUpdate } from './utils/appVersionUpdate'
import { startHeartbeat, stopHeartbeat } from './utils/heartbeat'
import { checkNotificationPermission } from './utils/setting'
import { parseShareCommand } from './utils/shareCommand'
import { startSession } from './utils/signIn'

/** What runs once the first page is on its way. */
export function launch() {
  void keepClearOfStatusBar()
  void applyIosSoftInputFix()
  fitAboveKeyboard()
  followEdgeSwipe()
  hideBrokenPictures()

  onAppEvent('login', startHeartbeat)
  onAppEvent('logout', stopHeartbeat)
  watch(appShown, (shown) => (shown ? comeToFront() : stopHeartbeat()), { immediate: true })

  if (getAccessToken()) void startSession()
  void checkNotificationPermission()
  void checkAppUpdate()
  void checkLatestNotice()
}

function comeToFront() {
  startHeartbeat()
  void leaveFullscreen()
  void openSharedPage()
}

/**
 * The pages that people share. Anyone can forge a command, and other pages show whatever they are handed
 * or act in the user's name, so no other page opens this way.
 */
const sharedPages = [
  '/pages/article/article',
  '/pages/article/video',
  '/pages/profile/ViewDetails',
  '/pages/GroupOrderdetails/index',
  '/pages/StallOrderdetails/index',
]

let looking = false

/** A command on the clipboard opens its page once; one that can't be opened stays there. */
async function openSharedPage() {
  if (looking) return
  looking = true
  try {
    const command = parseShareCommand(await readClipboard())
    if (!command || !sharedPages.includes(pagePath(command.url))) return
    await openPage(command.url)
    await writeClipboard('')
  } catch (error) {
    console.warn('The shared page was not opened', error)
  } finally {
    looking = false
  }
}
