import { createQueue } from '@/platform/createQueue'
import { dismissQuestion } from '@/platform/messages'
import type { NotifiedPage } from '@/platform/notifications'
import { getCurrentPagePath, openPage, pagePath, pageQuery, replacePage, type PageAddress } from '@/platform/page'
import { noticeLists } from './messagePages'
import { awaitMyId } from './signIn'

const chats = ['/pages/message/chat', '/pages/message/group-chat']
const lists: string[] = Object.values(noticeLists)

const inTurn = createQueue()

/** A tap on a notification leads to what it tells of. Whoever has signed in since sees nothing of it. */
export const openNotifiedPage = (page: NotifiedPage) =>
  inTurn(() => open(page)).catch((error) => console.warn('A notification leads nowhere', error))

async function open({ address, userId }: NotifiedPage) {
  const path = pagePath(address)
  const isList = lists.includes(path)
  // On Android any other app can pretend that a notification was tapped.
  if (!isList && !chats.includes(path)) return
  if (!userId || userId !== (await awaitMyId())) return
  dismissQuestion()
  if (!isOnTop(address)) await openPage(address as PageAddress)
  // A chat shows by itself what comes; a list of notices was read once.
  else if (isList) await replacePage(address as PageAddress)
}

/** Whoever opened it may have told the page more. */
function isOnTop(address: string) {
  const current = getCurrentPagePath()
  const query = pageQuery(current)
  return (
    pagePath(current) === pagePath(address) &&
    Object.entries(pageQuery(address)).every(([name, value]) => query[name] === value)
  )
}
