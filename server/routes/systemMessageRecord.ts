import type { SystemMessageRecord } from '../../src/api/systemMessageRecord'
import { markSystemRead, systemMessages } from '../chat/systemMessages'
import { ok, page, route, signedInAnyAccount } from '../core'
import { isStillShown } from '../posts/notices'

route('systemMessageRecord/getUnreadCount', signedInAnyAccount, (call) =>
  ok<number>(
    systemMessages(call, call.user, call.body.messageOrigins).filter(
      (row) => !row.isRead && isStillShown(call, row, call.user),
    ).length,
  ),
)

route('systemMessageRecord/select', signedInAnyAccount, (call) => {
  const rows = systemMessages(call, call.user, call.body.messageOrigins)
  return ok<SystemMessageRecord[]>(
    page(
      rows.filter((row) => isStillShown(call, row, call.user)),
      call.body,
    ),
  )
})

route('systemMessageRecord/markAsRead', signedInAnyAccount, (call) => {
  markSystemRead(call, call.user, call.body.messageOrigins)
  return ok()
})
