import { chatGroupMessages, chatMessages, systemMessageRecords } from '../../server/chat/chats'
import {
  groupConversationKey,
  isHiddenChatRecord,
  privateConversationKey,
  systemConversationKey,
  type ChatMessage,
} from '@/utils/chatStorge'
import { keptNotices, type SimulatedPhone } from './phone'
import { guestId, type Outcome } from './schedule'

interface ServerMessage {
  id: number
  fromUserId: number
  content: string
  createTime: number
}

/** Both of them use the first phone: what one failed to send and the other received stands in the same place. */
const sharedKey = privateConversationKey(1, guestId)

/** What a person would complain about, in words; an empty list is the goal. */
export function findFaults({ backend, phones, groupId }: Outcome): string[] {
  const { db } = backend.place
  return phones.flatMap((phone) => {
    const { userId } = phone
    const peers = [1, 2, 3, guestId].filter((id) => id !== userId)
    const chats: [key: string, messages: ServerMessage[]][] = peers.map((peerId) => [
      privateConversationKey(userId, peerId),
      db(chatMessages).filter(
        ({ fromUserId, toUserId }) =>
          (fromUserId === userId && toUserId === peerId) || (fromUserId === peerId && toUserId === userId),
      ),
    ])
    chats.push([
      groupConversationKey(userId, groupId),
      db(chatGroupMessages).filter((message) => message.groupId === groupId),
    ])
    return [
      ...chats.flatMap(([key, messages]) => conversationFaults(phone, key, messages)),
      ...noticeFaults(
        phone,
        db(systemMessageRecords).filter((row) => row.userId === userId),
      ),
      ...(phone.openSends() ? [`phone ${userId}: ${phone.openSends()} sends never settled`] : []),
      ...unreadFaults(phone),
    ]
  })
}

function conversationFaults(phone: SimulatedPhone, key: string, messages: ServerMessage[]) {
  const faults: string[] = []
  const stored = phone.app.store.readConversation(key).filter((message) => !isHiddenChatRecord(message))
  const byId = new Map<string, ChatMessage[]>()
  for (const message of stored) {
    if (message.sendStatus === 'sending') faults.push(`still sending ${message.clientMsgId}`)
    if (!message.messageId && message.sendStatus === 'success') faults.push(`sent without an id ${message.localId}`)
    if (message.messageId && message.sendStatus === 'failed') faults.push(`sent but failed ${message.messageId}`)
    if (message.messageId) byId.set(message.messageId, [...(byId.get(message.messageId) ?? []), message])
  }
  const unanswered = [...phone.removedUnsent]

  for (const message of messages) {
    const found = byId.get(String(message.id)) ?? []
    const isMine = message.fromUserId === phone.userId
    if (phone.removed.has(`${key} ${message.id}`)) {
      if (found.length) faults.push(`removed message ${message.id} is back`)
      continue
    }
    if (found.length > 1) faults.push(`message ${message.id} is there ${found.length} times`)
    if (found[0] && found[0].content !== message.content) faults.push(`message ${message.id} has another's text`)
    if (found[0] && !isMine && found[0].timestamp !== message.createTime) faults.push(`message ${message.id} moved`)
    if (found[0]?.isRead && !isMine && !phone.opened.has(key)) faults.push(`message ${message.id} was never read`)
    if (found.length || message.createTime <= (phone.clearedAt.get(key) ?? 0)) continue
    const excuse = isMine ? unanswered.indexOf(`${key} ${message.content}`) : -1
    if (excuse < 0) faults.push(`message ${message.id} is missing${isMine ? ' (own)' : ''}`)
    else unanswered.splice(excuse, 1)
  }
  const mine = stored.filter(({ fromUserId }) => fromUserId === String(phone.userId)).map(({ content }) => content)
  for (const content of new Set(mine)) {
    const bubbles = mine.filter((one) => one === content).length
    const sent = phone.sends.get(`${key} ${phone.userId} ${content}`) ?? 0
    if (bubbles > sent && key !== sharedKey) faults.push(`${bubbles} bubbles for ${sent} sends of ${content}`)
  }
  const known = new Set(messages.map(({ id }) => String(id)))
  for (const id of byId.keys()) if (!known.has(id)) faults.push(`message ${id} was never sent`)
  if (stored.some((message, at) => at > 0 && stored[at - 1]!.timestamp > message.timestamp)) faults.push('out of order')
  return faults.map((fault) => `${key}: ${fault}`)
}

/** The newest ones stay. What has gone is still unread on the server, and must not come back with a catch-up. */
function noticeFaults({ userId, app: { store } }: SimulatedPhone, notices: { id: number; createTime: number }[]) {
  const key = systemConversationKey(userId)
  const stored = store.readConversation(key)
  const isKept = ({ createTime }: { createTime: number }) =>
    notices.filter((notice) => notice.createTime >= createTime).length <= keptNotices
  return [
    ...notices
      .filter((notice) => isKept(notice) && !store.hasMessageId(key, notice.id))
      .map(({ id }) => `${key}: notice ${id} is missing`),
    ...(stored.length > keptNotices * 1.25 ? [`${key}: ${stored.length} notices`] : []),
    ...(new Set(stored.map(({ messageId }) => messageId)).size < stored.length ? [`${key}: a notice twice`] : []),
  ]
}

/** The badge is kept as a running number; it must be what one would count. */
function unreadFaults({ userId, app: { store } }: SimulatedPhone) {
  const counted = Object.values(store.readChatStore())
    .flat()
    .filter((message) => !message.isRead && message.toUserId === String(userId) && !isHiddenChatRecord(message)).length
  const shown = store.countAllUnread(userId)
  return counted === shown ? [] : [`phone ${userId}: badge ${shown} instead of ${counted}`]
}
