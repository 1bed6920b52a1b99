import { markSystemRead, systemMessages } from '../chat/systemRules'
import { ok, page, route, signedIn } from '../core'

route('systemMessageRecord/getUnreadCount', signedIn, (call) =>
  ok(systemMessages(call, call.user, call.body.messageOrigins).filter((row) => !row.isRead).length),
)

route('systemMessageRecord/select', signedIn, (call) => {
  const rows = systemMessages(call, call.user, call.body.messageOrigins)
  return ok(page(rows, call.body), undefined, rows.length)
})

route('systemMessageRecord/markAsRead', signedIn, (call) => {
  markSystemRead(call, call.user, call.body.messageOrigins)
  return ok()
})
