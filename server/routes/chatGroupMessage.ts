import type { ServerMessage } from '../../src/api/chatMessage'
import { groupMessages, messageRow, ownMembership } from '../chat/rules'
import { ok, page, route, signedInAnyAccount } from '../core'

route('chatGroupMessage/select', signedInAnyAccount, (call) => {
  const { groupId, startTime, endTime } = call.body
  const messages = groupMessages(call, ownMembership(call, groupId, call.user), startTime, endTime)
  return ok<ServerMessage[]>(page(messages, call.body).map((message) => messageRow(call, message)))
})
