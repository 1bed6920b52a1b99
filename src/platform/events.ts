import { getCurrentScope, onScopeDispose } from 'vue'

/** Events that any part of the app may send or hear, with their payloads. */
interface AppEvents {
  /** An access token was stored: by a sign-in or by a renewal. */
  login: undefined
  logout: undefined
  /** The server has heard that the user is there. */
  'server-reached': undefined
  'tab-bar-unread-refresh': undefined
  'message-notification-count-change': { likeCollect: number; follow: number; commentAt: number }
  'chat-offline-sync-start': undefined
  'chat-offline-sync-done': { skipped?: boolean; reason?: string; savedCount?: number; error?: unknown }
  'private-chat-messages-cleared': { peerUserId: string; conversationKey: string }
  'group-chat-messages-cleared': { groupId: string; conversationKey: string }
  /** A post was published, changed or kept: lists that show it are old. One that its author has changed comes along. */
  'article-saved': { id: string | number; title: string; content: string; coverImgUrl: string } | undefined
  /** The post with this id is no more. */
  'article-deleted': string | number
  /** The user likes this post or no longer does, and so many do by now. */
  updateArticleLike: { id: string | number; isLiked: boolean; likeNum: number }
  /** The user follows this person or no longer does. */
  'follow-changed': { userId: string | number; isFollowed: boolean }
  /** The user has blocked somebody or no longer does: posts and comments have gone or are back. */
  'block-changed': undefined
  /**
   * The user has taken a step at a society or a circle: joined or left, let in, removed, appointed or handed over. It also
   * goes out without an answer, when the step may have been taken.
   */
  'place-changed': undefined
  /** An order was made or refused: what lies in the cart may not be what its pages show. */
  'cart-outdated': undefined
  /** A parcel was saved, paid, called off or received, or isn't what its page said: so are the lists of goods in stock. */
  'parcel-changed': undefined
  /** An application for a withdrawal has ended, with or without an answer. */
  'wallet-changed': undefined
  confirm: { message: string }
  selectGift: unknown
  StallSelectGift: unknown
}

type Handler = (payload: never) => void

const handlers = new Map<keyof AppEvents, Set<Handler>>()

export function emitAppEvent<Name extends keyof AppEvents>(
  name: Name,
  ...[payload]: undefined extends AppEvents[Name] ? [payload?: AppEvents[Name]] : [AppEvents[Name]]
) {
  for (const handler of [...(handlers.get(name) ?? [])]) {
    try {
      handler(payload as never)
    } catch (error) {
      console.error(`A listener of "${name}" failed`, error)
    }
  }
}

/** Listens until the returned function is called; inside a component, until it is unmounted at the latest. */
export function onAppEvent<Name extends keyof AppEvents>(name: Name, handler: (payload: AppEvents[Name]) => void) {
  const listeners = handlers.get(name) ?? new Set()
  handlers.set(name, listeners)
  listeners.add(handler as Handler)
  const off = () => void listeners.delete(handler as Handler)
  if (getCurrentScope()) onScopeDispose(off)
  return off
}
