import { markSystemRead, systemMessages } from '../chat/systemRules'
import { ok, page, route, signedInAnyAccount } from '../core'

route('systemMessageRecord/getUnreadCount', signedInAnyAccount, (call) =>
  ok(systemMessages(call, call.user, call.body.messageOrigins).filter((row) => !row.isRead).length),
)

route('systemMessageRecord/select', signedInAnyAccount, (call) => {
  const rows = systemMessages(call, call.user, call.body.messageOrigins)
  return ok(page(rows, call.body), undefined, rows.length)
})

route('systemMessageRecord/markAsRead', signedInAnyAccount, (call) => {
  markSystemRead(call, call.user, call.body.messageOrigins)
  return ok()
})
