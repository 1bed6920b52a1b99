import { quietly } from '@/api/quietly'
import { askWhile } from '@/hooks/askWhile'
import { isPageOpen, openRoute } from '@/platform/page'
import { myId } from '@/stores/user'
import { findPublished } from './lostPublication'
import type { UnfinishedPost } from './useComposer'
import { dropWriting, writingsLeftBy } from './useKeptWriting'

/** Goes on with what somebody was writing when the app was closed, or drops it. */
export async function offerUnfinishedPosts(me: string) {
  for (const left of writingsLeftBy(me)) if (await isOut(left.writing as UnfinishedPost)) dropWriting(left)
  // Somebody else may have signed in meanwhile.
  if (me !== myId()) return
  // An iPhone that has closed only the page brings it back by itself, and its post with it. So does a sign-in.
  const posts = writingsLeftBy(me).filter(({ place }) => !isPageOpen(place))
  if (!posts.length) return

  const { confirm, dismissed } = await askWhile(() => !posts.some(({ place }) => isPageOpen(place)), {
    text: '上次有动态还没写完，要继续写吗？',
    cancelText: '丢弃',
    confirmText: '继续写',
  })
  if (dismissed) return
  for (const post of posts) {
    if (confirm) await openRoute(post.place)
    else dropWriting(post)
  }
}

/** Where nobody can tell it counts as unfinished: the composer looks again before it sends anything. */
const isOut = async ({ mayBeOut, lost, publishedId }: UnfinishedPost) =>
  mayBeOut && Boolean(await quietly(() => findPublished(lost!, publishedId)).catch(() => undefined))
