import type { ServerMessage } from '../../src/api/chatMessage'
import { groupMessages, memberOf, messageRow } from '../chat/rules'
import { ok, page, refuse, route, signedInAnyAccount } from '../core'

route('chatGroupMessage/select', signedInAnyAccount, (call) => {
  const { groupId, startTime, endTime } = call.body
  if (!memberOf(call, groupId, call.user.id)) return refuse('您已不在群聊中')
  const messages = groupMessages(call, groupId, startTime, endTime)
  return ok<ServerMessage[]>(page(messages, call.body).map((message) => messageRow(call, message)))
})
