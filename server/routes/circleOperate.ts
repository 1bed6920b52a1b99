/*
 * Lets signed-in users mark the posts of a circle and read the log kept about it. The four marking
 * routes differ only in the flag and the value they hand to markPost, so each mark has a route
 * that takes it back. The log goes only to members who pass keepsOrder.
 */
import type { CircleOperate } from '../../src/api/circleOperate'
import { articleOrigin } from '../../src/utils/codes'
import { ok, page, refuse, route, signedIn } from '../core'
import { markPost } from '../posts/markPost'
import { keepsOrder } from '../society/members'
import { circle, findPlace, membersIn } from '../society/placeKinds'
import { isLifted, logEntry, recordsOf } from '../society/placeLog'

route('circleOperate/articleTop', signedIn, markPost(articleOrigin.circle, 'isTop', true))
route('circleOperate/articleRemoveTop', signedIn, markPost(articleOrigin.circle, 'isTop', false))
route('circleOperate/articleHidden', signedIn, markPost(articleOrigin.circle, 'isHidden', true))
route('circleOperate/articleRemoveHidden', signedIn, markPost(articleOrigin.circle, 'isHidden', false))

route('circleOperate/select', signedIn, (call) => {
  const { id } = findPlace(call, circle, call.body.circleId)
  const me = membersIn(call.db, circle, id).find(({ userId }) => userId === call.user.id)
  if (!keepsOrder(me)) return refuse('无操作权限')
  const rows = recordsOf(call, circle.originType, id, call.body.actionTypes)
  // Paging comes before the mapping, so logEntry and isLifted run just for the rows of the page
  // asked for.
  return ok<CircleOperate[]>(
    page(rows, call.body).map((row) => ({ ...logEntry(call, row), operation: isLifted(call, row) })),
  )
})
