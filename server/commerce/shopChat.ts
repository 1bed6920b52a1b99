import { chatGroups } from '../chat/chats'
import { addMember, memberOf, openGroup, type ChatPlace } from '../chat/rules'
import { people, type Person } from '../world/people'
import type { Admin } from './staff'

const chatAdmin = 1
const chatMember = 2

/** A shop's chat opens with the people who run it; its buyers come later. Answers the chat's id. */
export function openShopChat(
  place: ChatPlace,
  owner: Person,
  shop: { name: string; files: string[]; notice: string },
  admins: Admin[],
) {
  const group = { groupName: shop.name, groupAvatarUrl: shop.files[0] ?? '', notice: shop.notice }
  const helpers = admins.flatMap(({ userId }) => place.db(people).find(userId) ?? [])
  const { id } = openGroup(place, owner, group, helpers)
  for (const helper of helpers) appointInChat(place, id, helper.id)
  return id
}

/** Whoever has bought there may talk there, unless its chat has been dissolved. */
export function joinShopChat(place: ChatPlace, chatId: number | undefined, userId: number) {
  const chat = place.db(chatGroups).find(chatId)
  if (chat?.valid && !memberOf(place, chat.id, userId)) addMember(place, chat.id, userId)
}

/** Whoever helps to run a shop keeps order in its chat, too. */
export function appointInChat(place: ChatPlace, chatId: number | undefined, userId: number) {
  if (!chatId) return
  const member = memberOf(place, chatId, userId)
  if (member) member.memberRole = chatAdmin
  else addMember(place, chatId, userId, chatAdmin)
}

/** They stay in the chat, as anybody else. */
export function dismissInChat(place: ChatPlace, chatId: number | undefined, userId: number) {
  const member = chatId && memberOf(place, chatId, userId)
  if (member) member.memberRole = chatMember
}
