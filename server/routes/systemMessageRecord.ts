import type { SystemMessageRecord } from '../../src/api/systemMessageRecord'
import { markSystemRead, systemMessages } from '../chat/systemMessages'
import { ok, page, route, signedInAnyAccount, type Call } from '../core'
import { isStillShown } from '../posts/notices'

const shownMessages = (call: Call<string, typeof signedInAnyAccount>) =>
  systemMessages(call, call.user, call.body.messageOrigins).filter((row) => isStillShown(call, row, call.user))

route('systemMessageRecord/getUnreadCount', signedInAnyAccount, (call) =>
  ok<number>(shownMessages(call).filter((row) => !row.isRead).length),
)

route('systemMessageRecord/select', signedInAnyAccount, (call) =>
  ok<SystemMessageRecord[]>(page(shownMessages(call), call.body)),
)

route('systemMessageRecord/markAsRead', signedInAnyAccount, (call) => {
  markSystemRead(call, call.user, call.body.messageOrigins)
  return ok()
})
