import { conversationRows } from '../../server/chat/conversations'
import {
  createGroup,
  groupMessages,
  markPrivateRead,
  memberOf,
  messageRow,
  ownMembership,
  privateMessages,
  sendGroupMessage,
  sendPrivateMessage,
  type ChatPlace,
} from '../../server/chat/rules'
import { markSystemRead, notifyUser, systemMessages } from '../../server/chat/systemMessages'
import { page } from '../../server/core/page'
import { createDb } from '../../server/core/table'
import { people, type Person } from '../../server/world/people'
import { TransportError, transportCodes } from '@/platform/http'
import type { ChatApi } from '@/utils/chatSync/deps'
import type { Acknowledge } from '@/utils/socket/connection'
import type { Chance } from '../simulation/chance'
import type { Link } from './link'
import type { Timeline } from '../simulation/timeline'

/** The local backend's own message rules behind a bad network. */
export function createBackend(timeline: Timeline, chance: Chance) {
  const links = new Set<Link>()
  const nextPush = new Map<number, number>()
  const weather = { isBad: true }
  const slowest = chance.pick([400, 400, 6000])
  const lossRate = chance.pick([0.02, 0.06, 0.3])

  const place: ChatPlace = {
    db: createDb('people', { now: timeline.now, move: () => {} }),
    clock: timeline,
    push(userId, event, payload) {
      // A busy server may answer before it echoes, but keeps the order of its pushes.
      const delay = weather.isBad && chance.happens(0.3) ? chance.between(100, 14_000) : 0
      const time = Math.max(timeline.now() + delay, nextPush.get(userId) ?? 0)
      nextPush.set(userId, time)
      timeline.at(time, () => {
        for (const link of links) if (link.userId === userId) link.toPhone(event, payload)
      })
    },
  }
  const person = (id: number) => place.db(people).find(id) as Person

  /** Handles a packet as the socket handlers do; the answer may come late. */
  function receive(link: Link, event: string, payload: Record<string, string>, acknowledge: Acknowledge) {
    const { groupId, toUserId, content = '', clientMsgId = '' } = payload
    const sender = person(link.userId)
    if (event === 'send_group_message' && !memberOf(place, groupId, sender.id)) {
      return link.answer(() => acknowledge('fail', '', clientMsgId))
    }
    const message =
      event === 'send_message'
        ? sendPrivateMessage(place, sender, toUserId, content, clientMsgId)
        : sendGroupMessage(place, sender, { groupId, content, clientMsgId })
    const isLate = weather.isBad && chance.happens(0.2)
    timeline.after(isLate ? chance.between(1000, 15_000) : 0, () =>
      link.answer(() => acknowledge('ok', message.id, clientMsgId)),
    )
    if (chance.happens(0.2)) {
      const ackEvent = event === 'send_message' ? 'message_ack' : 'group_message_ack'
      link.toPhone(ackEvent, { clientMsgId, messageId: message.id, timestamp: message.createTime, status: 'success' })
    }
  }

  /** What one phone may ask; `getUserId` tells whose token the request carries. */
  function createApi(getUserId: () => number): ChatApi {
    const answer =
      <Query>(work: (user: Person, query: Query) => unknown) =>
      (query: Query) =>
        new Promise<{ data: unknown }>((resolve, reject) => {
          const user = person(getUserId())
          // A busy server refuses what it may answer the next time.
          const fail = () =>
            reject(chance.happens(0.5) ? '系统繁忙' : new TransportError(transportCodes.interrupted, ''))
          const isLost = () => weather.isBad && chance.happens(lossRate)
          timeline.after(chance.between(10, slowest), () => {
            if (isLost()) return fail()
            try {
              const data = work(user, query)
              timeline.after(chance.between(10, slowest), () => (isLost() ? fail() : resolve({ data })))
            } catch (refusal) {
              reject(refusal)
            }
          })
        })
    return {
      selectChatFriends: answer((user, query) => page(conversationRows(place, user, query), query).rows),
      selectChatMessage: answer((_user, query) =>
        page(privateMessages(place, query.fromUserId, query.receiveUserId), query).rows.map((row) =>
          messageRow(place, row),
        ),
      ),
      updateReadChatMessage: answer((user, query) => markPrivateRead(place, user, query.fromUserId)),
      selectChatGroupMessage: answer((user, query) =>
        page(
          groupMessages(place, ownMembership(place, query.groupId, user), query.startTime, query.endTime),
          query,
        ).rows.map((row) => messageRow(place, row)),
      ),
      getUnreadCountSystemMessageRecord: answer(
        (user, query) => systemMessages(place, user, query.messageOrigins).filter((row) => !row.isRead).length,
      ),
      selectSystemMessageRecord: answer(
        (user, query) => page(systemMessages(place, user, query.messageOrigins), query).rows,
      ),
      markAsReadSystemMessageRecord: answer((user, query) => markSystemRead(place, user, query.messageOrigins)),
    }
  }

  return {
    place,
    weather,
    person,
    receive,
    createApi,
    accept: (link: Link) => void links.add(link),
    forget: (link: Link) => void links.delete(link),
    createGroup: (ownerId: number, memberUserIds: number[]) =>
      createGroup(place, person(ownerId), { groupName: '漫展小队', groupAvatarUrl: '', notice: '', memberUserIds }),
    notify: (userId: number) =>
      notifyUser(place, userId, 'system_message', { messageOrigin: 0, title: 'A2', content: '您的订单已发货' }),
  }
}

export type SimulatedBackend = ReturnType<typeof createBackend>
