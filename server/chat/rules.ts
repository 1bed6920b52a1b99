import { Refusal } from '../core/answer'
import { secretId } from '../core/secretId'
import type { Db } from '../core/table'
import { readDateTime } from '../core/time'
import {
  chatFriends,
  chatGroupMembers,
  chatGroupMessages,
  chatGroups,
  chatMessages,
  type ChatFriendRow,
  type ChatGroupMemberRow,
  type GroupMessageRow,
  type MemberRole,
  type PrivateMessageRow,
} from './chats'
import { people, type Person } from '../world/people'
import { hasBlocked } from '../world/relations'

/** Where the rules are played: a running server, or a simulated one. */
export interface ChatPlace {
  db: Db
  clock: { now(): number }
  push(userId: number, event: string, payload: unknown): void
}

/** Two messages never share a moment, so that every phone puts them into the same order. */
const nextMoment = (rows: { createTime: number }[], now: number) =>
  Math.max(now, (rows[rows.length - 1]?.createTime ?? 0) + 1)

export function findRow({ db }: ChatPlace, ownerId: number, friendId: unknown, type?: 0 | 1) {
  return db(chatFriends)
    .all()
    .find(
      (row) =>
        row.ownerId === ownerId &&
        String(row.friendId) === String(friendId) &&
        (type === undefined || row.type === type),
    )
}

/** A message brings a deleted conversation back into both lists. */
function showRow(place: ChatPlace, ownerId: number, friendId: number, type: 0 | 1): ChatFriendRow {
  const known = findRow(place, ownerId, friendId, type)
  if (known) return Object.assign(known, { hidden: false })
  return place.db(chatFriends).add({
    ownerId,
    friendId,
    type,
    isTop: false,
    noDisturb: false,
    hidden: false,
    createTime: place.clock.now(),
  })
}

const senderFields = ({ id, name, profilePictureUrl }: Person) => ({
  fromUserId: id,
  fromUserName: name,
  fromUserProfilePictureUrl: profilePictureUrl,
})

// Private messages

export function sendPrivateMessage(
  place: ChatPlace,
  sender: Person,
  toUserId: unknown,
  content: string,
  clientMsgId = '',
) {
  const { db, clock, push } = place
  const peer = db(people).find(toUserId)
  if (!peer) throw new Refusal('用户不存在')
  const messages = db(chatMessages)
  const message = messages.add({
    fromUserId: sender.id,
    toUserId: peer.id,
    clientMsgId,
    content,
    createTime: nextMoment(messages.all(), clock.now()),
    isRead: false,
  })
  for (const [ownerId, friendId] of [
    [sender.id, peer.id],
    [peer.id, sender.id],
  ] as const) {
    showRow(place, ownerId, friendId, 0)
    push(ownerId, 'new_message', {
      ...senderFields(sender),
      messageId: message.id,
      toUserId: peer.id,
      content,
      timestamp: message.createTime,
    })
  }
  return message
}

export const isFrom = (fromUserId: unknown, toUserId: unknown) => (message: PrivateMessageRow) =>
  String(message.fromUserId) === String(fromUserId) && String(message.toUserId) === String(toUserId)

/** What one wrote to the other, newest first. */
export const privateMessages = ({ db }: ChatPlace, fromUserId: unknown, toUserId: unknown) =>
  db(chatMessages).filter(isFrom(fromUserId, toUserId)).reverse()

export function markPrivateRead({ db }: ChatPlace, user: Person, fromUserId: unknown) {
  for (const message of db(chatMessages).filter(isFrom(fromUserId, user.id))) message.isRead = true
}

// Groups

export const membersOf = ({ db }: ChatPlace, groupId: unknown) =>
  db(chatGroupMembers).filter((member) => String(member.groupId) === String(groupId))

export const memberOf = (place: ChatPlace, groupId: unknown, userId: number) =>
  membersOf(place, groupId).find((member) => member.userId === userId)

/** What a group says and who is in it is for its members. */
export function ownMembership(place: ChatPlace, groupId: unknown, user: Person) {
  const member = memberOf(place, groupId, user.id)
  if (!member) throw new Refusal('您已不在群聊中')
  return member
}

type NewGroup = Record<'groupName' | 'groupAvatarUrl' | 'notice', string>

export function createGroup(
  place: ChatPlace,
  owner: Person,
  { memberUserIds, ...group }: NewGroup & { memberUserIds: unknown[] },
) {
  const known = memberUserIds.map((id) => place.db(people).find(id))
  const others = known.filter((one) => one && one.id !== owner.id) as Person[]
  if (!others.length) throw new Refusal('至少选择一位好友')
  const willing = others.filter(({ id }) => !hasBlocked(place.db, id, owner.id))
  return openGroup(place, owner, group, willing)
}

/** A shop's chat opens with its people only; the buyers come later. */
export function openGroup(
  place: ChatPlace,
  owner: Person,
  { groupName, groupAvatarUrl, notice }: NewGroup,
  others: Person[],
) {
  // Who knows the number may join: it is what a group's code says.
  const group = place.db(chatGroups).add({ id: secretId(), groupName, groupAvatarUrl, notice, valid: 1 })
  const members = [owner, ...new Set(others)]
  for (const { id } of members) addMember(place, group.id, id, id === owner.id ? 0 : 2)
  for (const { id } of members) place.push(id, 'group_created', { groupId: group.id, groupName, groupAvatarUrl })
  return group
}

export function addMember(place: ChatPlace, groupId: number, userId: number, memberRole: MemberRole = 2) {
  const createTime = nextMoment(place.db(chatGroupMessages).all(), place.clock.now())
  place.db(chatGroupMembers).add({ groupId, userId, memberRole, createTime })
  showRow(place, userId, groupId, 1).isRemoved = false
}

export function sendGroupMessage(
  place: ChatPlace,
  sender: Person,
  { groupId, content, clientMsgId }: { groupId: unknown; content: string; clientMsgId: string },
) {
  const { db, clock, push } = place
  const group = db(chatGroups).find(groupId)
  if (!group?.valid) throw new Refusal('群聊已解散')
  ownMembership(place, group.id, sender)
  const messages = db(chatGroupMessages)
  const message = messages.add({
    groupId: group.id,
    fromUserId: sender.id,
    clientMsgId,
    content,
    createTime: nextMoment(messages.all(), clock.now()),
  })
  for (const { userId } of membersOf(place, group.id)) {
    showRow(place, userId, group.id, 1)
    push(userId, 'new_group_message', {
      ...senderFields(sender),
      groupId: group.id,
      messageId: message.id,
      clientMsgId,
      content,
      timestamp: message.createTime,
    })
  }
  return message
}

/**
 * What has been said since this member joined, newest first, also to a phone that remembers an earlier time in the group.
 * Of a window both ends count, to the second.
 */
export function groupMessages(
  { db }: ChatPlace,
  { groupId, createTime: joined }: ChatGroupMemberRow,
  startTime?: unknown,
  endTime?: unknown,
) {
  const [start, end] = [Math.max(readDateTime(startTime) ?? 0, joined), readDateTime(endTime) ?? Infinity]
  return db(chatGroupMessages)
    .filter((message) => message.groupId === groupId && message.createTime >= start && message.createTime <= end)
    .reverse()
}

/** How a message list shows a row: ids are texts here and numbers on the socket. */
export function messageRow({ db }: ChatPlace, message: PrivateMessageRow | GroupMessageRow) {
  const sender = db(people).find(message.fromUserId)
  return {
    ...message,
    ...(sender && senderFields(sender)),
    id: String(message.id),
    ...('isRead' in message && { isRead: message.isRead ? 1 : 0 }),
  }
}
