import type { ChatGroup, ChatGroupMember } from '../../src/api/chatGroup'
import { addMember, findRow, memberOf, membersOf, ownMembership } from '../chat/rules'
import { ok, ownFile, page, Refusal, refuse, route, signedIn, text, lookingFor, type Call } from '../core'
import { chatGroupMembers, chatGroups } from '../chat/chats'
import { people } from '../world/people'

type SignedInCall = Pick<Call<string, typeof signedIn>, 'db' | 'clock' | 'push' | 'user'>

function groupOf({ db }: SignedInCall, id: unknown) {
  const group = db(chatGroups).find(id)
  if (!group) throw new Refusal('群聊不存在')
  return group
}

function ownGroup(call: SignedInCall, id: unknown) {
  const group = groupOf(call, id)
  if (memberOf(call, group.id, call.user.id)?.memberRole !== 0) throw new Refusal('仅群主可操作')
  return group
}

const tellMembers = (call: SignedInCall, groupId: number, event: string, payload: object) => {
  for (const { userId } of membersOf(call, groupId)) call.push(userId, event, { groupId, ...payload })
}

route(
  'chatGroup/getOne/:id',
  signedIn,
  (call) => {
    const group = groupOf(call, call.params.id)
    const row = findRow(call, call.user.id, group.id, 1)
    const member = memberOf(call, group.id, call.user.id)
    return ok<ChatGroup>({
      ...group,
      notice: member ? group.notice : '',
      memberRole: member?.memberRole ?? null,
      isTop: row?.isTop ?? false,
      noDisturb: row?.noDisturb ?? false,
    })
  },
  { method: 'GET' },
)

route('chatGroup/members', signedIn, (call) => {
  const isWanted = lookingFor(call.body.name)
  const { groupId } = ownMembership(call, call.body.groupId, call.user)
  const rows = membersOf(call, groupId)
    .map((member) => {
      const person = call.db(people).find(member.userId)
      return { ...member, userName: person?.name ?? '', userProfilePictureUrl: person?.profilePictureUrl ?? '' }
    })
    .filter(({ userName }) => isWanted(userName))
  return ok<ChatGroupMember[]>(page(rows, call.body))
})

route('chatGroup/updateInfo', signedIn, (call) => {
  const group = ownGroup(call, call.body.id)
  const { groupName, groupAvatarUrl } = call.body
  if (groupName !== undefined) group.groupName = text(groupName, { name: '群聊名称', most: 20 })
  if (groupAvatarUrl !== undefined) group.groupAvatarUrl = ownFile(groupAvatarUrl, { name: '群头像' })
  return ok(null, '修改成功')
})

route('chatGroup/updateNotice', signedIn, (call) => {
  ownGroup(call, call.body.id).notice = text(call.body.notice, { name: '群聊公告', most: 500 })
  return ok(null, '保存成功')
})

route('chatGroup/joinGroup/:id', signedIn, (call) => {
  const group = groupOf(call, call.params.id)
  if (!group.valid) return refuse('群聊已解散')
  if (findRow(call, call.user.id, group.id, 1)?.isRemoved) return refuse('您已被移出群聊')
  if (!memberOf(call, group.id, call.user.id)) {
    addMember(call, group.id, call.user.id)
    tellMembers(call, group.id, 'group_members_added', { userIds: [call.user.id] })
  }
  return ok(null, '加入群聊成功')
})

function removeMember(call: SignedInCall, groupId: number, userId: number) {
  const member = memberOf(call, groupId, userId)
  if (!member) throw new Refusal('该用户不在群聊中')
  if (member.memberRole === 0) throw new Refusal('群主不能退出群聊，请先解散')
  tellMembers(call, groupId, 'group_member_quit', { userId: member.userId })
  call.db(chatGroupMembers).remove(member.id)
  return ok()
}

route('chatGroup/quit', signedIn, (call) => removeMember(call, groupOf(call, call.body.groupId).id, call.user.id))

/** From then on the group's code doesn't let them in. */
route('chatGroup/removeMember', signedIn, (call) => {
  const { id } = ownGroup(call, call.body.groupId)
  const userId = Number(call.body.userId)
  const answer = removeMember(call, id, userId)
  findRow(call, userId, id, 1)!.isRemoved = true
  return answer
})

route('chatGroup/deleteChatGroup/:id', signedIn, (call) => {
  ownGroup(call, call.params.id).valid = 0
  return ok(null, '群聊已解散')
})
