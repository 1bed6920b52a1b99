import { GroupAdminPermission, preemptionRole } from '../../src/utils/codes'
import type { ChatFriend } from '../../src/api/chatFriend'
import { conversationRows, describeRow } from '../chat/conversations'
import { findRow } from '../chat/rules'
import { ok, page, refuse, route, sameId, signedIn, signedInAnyAccount, type Call } from '../core'
import { chatFriends, type ChatFriendRow } from '../chat/chats'
import { settleGroupChats } from '../groupBuy/groupChat'
import { groupBuyFor, groupHelpers } from '../groupBuy/staff'
import { blockBetween, follows } from '../world/relations'

type SignedInCall = Pick<Call<string, typeof signedIn>, 'db' | 'user'>

const withAttention = <Row extends ChatFriendRow>({ db, user }: SignedInCall, row: Row) =>
  row.type === 0 ? { ...row, isAttention: follows(db, user.id, row.friendId) } : row

const isBlocked = ({ db, user }: SignedInCall, { type, friendId }: ChatFriendRow) =>
  type === 0 && Boolean(blockBetween(db, user.id, friendId))

/**
 * Only a catch-up sees the deleted ones, and who looks for a friend by name: whoever deletes a chat keeps the friend,
 * unlike whoever blocks them.
 */
route('chatFriend/select', signedInAnyAccount, (call) => {
  settleGroupChats(call)
  const { chatGroupMessageParam, username } = call.body
  const seesDeleted = Array.isArray(chatGroupMessageParam)
  const rows = conversationRows(call, call.user, call.body).filter((row) =>
    username === undefined ? seesDeleted || !row.hidden : !isBlocked(call, row),
  )
  return ok<ChatFriend[]>(page(rows, call.body).map((row) => withAttention(call, row)))
})

const friendsOf = (call: Call<string, typeof signedIn>) =>
  conversationRows(call, call.user, { username: call.body.remarkName, type: 0 }).filter((row) => !isBlocked(call, row))

route('chatFriend/selectChatFriendList', signedIn, (call) => ok<ChatFriend[]>(page(friendsOf(call), call.body)))

/** Friends who could still become priority members of a group-buy. */
route('chatFriend/selectForGroupon', signedIn, (call) => {
  const { db, body } = call
  const groupBuy = groupBuyFor(call, body.grouponId, GroupAdminPermission.settings)
  const added = db(groupHelpers).filter(
    (row) => row.grouponId === groupBuy.id && row.role === preemptionRole.priorityMember,
  )
  const rows = friendsOf(call).filter(
    ({ friendId }) => friendId !== groupBuy.ownerId && !added.some(({ userId }) => userId === friendId),
  )
  return ok<ChatFriend[]>(page(rows, body))
})

route('chatFriend/getOne', signedInAnyAccount, (call) => {
  settleGroupChats(call)
  const row = findRow(call, call.user.id, call.body.friendId)
  return ok<ChatFriend | null>(row ? withAttention(call, describeRow(call, call.user, row)) : null)
})

/** Changes rows of the caller's own list; a single foreign one refuses them all. */
function changeRows({ db, user }: SignedInCall, ids: unknown[], change: Partial<ChatFriendRow>) {
  const rows = ids.map((id) => db(chatFriends).find(id))
  if (!rows.length || !rows.every((row) => sameId(row?.ownerId, user.id))) return refuse('会话不存在')
  for (const row of rows) Object.assign(row!, change)
  return ok()
}

const listOf = (ids: unknown) => (Array.isArray(ids) ? ids : [])

route('chatFriend/top', signedIn, (call) => changeRows(call, [call.body.id], { isTop: Boolean(call.body.isTop) }))
route('chatFriend/updateNoDisturb', signedIn, (call) =>
  changeRows(call, listOf(call.body.ids), { noDisturb: Boolean(call.body.noDisturb) }),
)
route('chatFriend/updateHidden', signedIn, (call) =>
  changeRows(call, listOf(call.body.ids), { hidden: Boolean(call.body.hidden) }),
)
