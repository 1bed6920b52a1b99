import type { ServerMessage } from '../../src/api/chatMessage'
import { openEnvelope } from '../chat/envelope'
import {
  markPrivateRead,
  messageRow,
  privateMessages,
  sendGroupMessage,
  sendPrivateMessage,
  createGroup,
} from '../chat/rules'
import {
  ok,
  onSocket,
  ownFile,
  page,
  Refusal,
  refuse,
  route,
  sameId,
  signedInAnyAccount,
  text,
  type SocketCall,
} from '../core'
import { settleGroupChats } from '../groupBuy/groupChat'
import { hasBlocked } from '../world/relations'

const longestMessage = 20_000

route('chatMessage/select', signedInAnyAccount, (call) => {
  const { fromUserId, receiveUserId } = call.body
  if (![fromUserId, receiveUserId].some((id) => sameId(id as string, call.user.id))) return refuse('无权查看')
  const messages = privateMessages(call, fromUserId, receiveUserId)
  return ok<ServerMessage[]>(page(messages, call.body).map((message) => messageRow(call, message)))
})

route('chatMessage/updateRead', signedInAnyAccount, (call) => {
  if (!sameId(call.body.receiveUserId as string, call.user.id)) return refuse('无操作权限')
  markPrivateRead(call, call.user, call.body.fromUserId)
  return ok()
})

/** Answers "ok" with the new record's id, or another status when the rules refuse. */
function answering(work: (call: SocketCall, clientMsgId: string) => number) {
  return (call: SocketCall) => {
    const clientMsgId = String(call.payload.clientMsgId ?? '')
    try {
      call.reply('ok', work(call, clientMsgId), clientMsgId)
    } catch (reason) {
      if (!(reason instanceof Refusal)) throw reason
      call.reply(reason.message, '', clientMsgId)
    }
  }
}

/** Kept character for character: phones know their own messages again by it. */
function contentOf({ payload: { content } }: SocketCall) {
  if (typeof content !== 'string' || !content || content.length > longestMessage) throw new Refusal('消息内容格式错误')
  const { type, content: picture } = openEnvelope(content)
  if (type === 'image') ownFile(picture, { name: '图片' })
  return content
}

onSocket(
  'send_message',
  answering((call, clientMsgId) => {
    const toUserId = text(call.payload.toUserId, { name: '聊天对象' })
    if (hasBlocked(call.db, toUserId, call.user.id)) throw new Refusal('对方拒绝接收您的消息')
    if (hasBlocked(call.db, call.user.id, toUserId)) throw new Refusal('您已拉黑对方，无法发送消息')
    return sendPrivateMessage(call, call.user, toUserId, contentOf(call), clientMsgId).id
  }),
)

onSocket(
  'send_group_message',
  answering((call, clientMsgId) => {
    settleGroupChats(call)
    const { groupId } = call.payload
    return sendGroupMessage(call, call.user, { groupId, content: contentOf(call), clientMsgId }).id
  }),
)

onSocket(
  'create_group',
  answering((call) => {
    const { groupName, groupAvatarUrl, notice, memberUserIds } = call.payload
    return createGroup(call, call.user, {
      groupName: text(groupName, { name: '群名称', most: 20 }),
      groupAvatarUrl: ownFile(groupAvatarUrl, { name: '群头像', least: 0 }),
      notice: text(notice, { name: '群简介', least: 0, most: 500 }),
      memberUserIds: Array.isArray(memberUserIds) ? memberUserIds : [],
    }).id
  }),
)
