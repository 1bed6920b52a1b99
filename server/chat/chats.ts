import type { SystemMessageRecord } from '../../src/api/systemMessageRecord'
import { table } from '../core/table'
import { named } from '../world/named'
import { personNamed } from '../world/people'
import { pictureName } from '../world/pictureName'
import { groupTalks } from './groupTalks'
import { sampleNotices } from './sampleNotices'
import { ownerName, talks } from './talks'

/** One user's side of a conversation. */
export interface ChatFriendRow {
  id: number
  ownerId: number
  /** The peer, or the group. */
  friendId: number
  type: 0 | 1
  isTop: boolean
  noDisturb: boolean
  hidden: boolean
  /** The group's owner has shown this person out. */
  isRemoved?: boolean
  createTime: number
}

export interface PrivateMessageRow {
  id: number
  fromUserId: number
  toUserId: number
  clientMsgId: string
  content: string
  createTime: number
  isRead: boolean
}

interface ChatGroupRow {
  id: number
  groupName: string
  groupAvatarUrl: string
  notice: string
  /** 0 once it has been dissolved. */
  valid: 0 | 1
}

/** 0 owner, 1 helps the owner, 2 member. */
export type MemberRole = 0 | 1 | 2

export interface ChatGroupMemberRow {
  id: number
  groupId: number
  userId: number
  memberRole: MemberRole
  createTime: number
}

export interface GroupMessageRow {
  id: number
  groupId: number
  fromUserId: number
  clientMsgId: string
  content: string
  createTime: number
}

export interface SystemMessageRow extends SystemMessageRecord {
  id: number
  userId: number
  /** Who wrote the comment that was answered: a block between them and the reader hides the answer, too. */
  rootWriter?: number
  isRead: boolean
  createTime: number
}

const minute = 60_000
const day = 24 * 60 * minute

const textContent = (text: string) =>
  JSON.stringify(text.startsWith('/app/') ? { type: 'image', content: text } : { type: 'text', content: text })

/** One line a few minutes after the other, the last one at its own moment. */
const timeOf = (now: number, { ago, lines }: { ago: number; lines: unknown[] }, line: number) =>
  now - ago - (lines.length - 1 - line) * 4 * minute

export const chatFriends = table<ChatFriendRow>('chatFriends', (seed) => {
  const side = (ownerId: number, friendId: number, type: 0 | 1) => ({
    ownerId,
    friendId,
    type,
    isTop: false,
    noDisturb: false,
    hidden: false,
    createTime: seed.now - 60 * day,
  })
  return [
    ...talks.flatMap(({ owner = ownerName, peer, isTop = false, noDisturb = false }) => {
      const [mine, theirs] = [owner, peer].map((name) => personNamed(seed.db, name).id) as [number, number]
      return [{ ...side(mine, theirs, 0), isTop, noDisturb }, side(theirs, mine, 0)]
    }),
    ...seed
      .db(chatGroupMembers)
      .all()
      .map(({ userId, groupId }) => side(userId, groupId, 1)),
  ]
})

export const chatMessages = table<PrivateMessageRow>('chatMessages', (seed) => {
  return talks
    .flatMap((talk) => {
      const owner = personNamed(seed.db, talk.owner ?? ownerName)
      const friend = personNamed(seed.db, talk.peer)
      return talk.lines.map((line, index) => {
        const isCard = typeof line === 'function'
        const isMine = isCard || line.startsWith('>')
        return {
          fromUserId: isMine ? owner.id : friend.id,
          toUserId: isMine ? friend.id : owner.id,
          clientMsgId: '',
          content: isCard ? line(seed.now) : textContent(line.replace(/^>/, '')),
          createTime: timeOf(seed.now, talk, index),
          isRead: index < talk.lines.length - talk.unread,
        }
      })
    })
    .sort((a, b) => a.createTime - b.createTime)
})

export const chatGroups = table<ChatGroupRow>('chatGroups', () =>
  groupTalks.map(({ name, picture, notice }) => ({
    groupName: name,
    groupAvatarUrl: `/app/pictures/${pictureName('avatar', picture)}`,
    notice,
    valid: 1,
  })),
)

export const chatGroupNamed = named(chatGroups, ({ groupName }) => groupName)

export const chatGroupMembers = table<ChatGroupMemberRow>('chatGroupMembers', (seed) =>
  groupTalks.flatMap((talk, index) =>
    talk.members.map((name, place) => ({
      groupId: index + 1,
      userId: personNamed(seed.db, name).id,
      memberRole: place === 0 ? 0 : talk.admins?.includes(name) ? 1 : 2,
      createTime: timeOf(seed.now, talk, 0) - day,
    })),
  ),
)

export const chatGroupMessages = table<GroupMessageRow>('chatGroupMessages', (seed) =>
  groupTalks
    .flatMap((talk, index) =>
      talk.lines.map((line, place) => {
        const [name = '', text = ''] = line.split(/: (.*)/)
        return {
          groupId: index + 1,
          fromUserId: personNamed(seed.db, name).id,
          clientMsgId: '',
          content: textContent(text),
          createTime: timeOf(seed.now, talk, place),
        }
      }),
    )
    .sort((a, b) => a.createTime - b.createTime),
)

export const systemMessageRecords = table<SystemMessageRow>('systemMessageRecords', (seed) =>
  sampleNotices
    .map(({ ago, from, isRead = false, ...notice }) => {
      const sender = from ? personNamed(seed.db, from) : undefined
      return {
        ...notice,
        userId: personNamed(seed.db, ownerName).id,
        isRead,
        createTime: seed.now - ago,
        ...(sender && {
          fromUserId: sender.id,
          fromUserName: sender.name,
          fromUserAvatar: sender.profilePictureUrl,
        }),
      }
    })
    .sort((a, b) => a.createTime - b.createTime),
)
