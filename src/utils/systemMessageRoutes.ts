import { toast } from '@/platform/messages'
import { openPage, type PagePath } from '@/platform/page'
import { useGroupStore, useStallStore, type PersonalMode } from '@/stores/modes'
import type { ChatMessage } from './chatStorge'

interface SystemMessageRoute {
  name: 'group' | 'stall' | 'club' | 'draw' | 'shop'
  /** The mode in which the page must open: 1 is the leader's or seller's back office. */
  type?: PersonalMode
  /** The page, its query complete up to the id; none when the message leads nowhere. */
  url?: `${PagePath}?${string}`
}

type Row = [codes: string, name: SystemMessageRoute['name'], type?: PersonalMode, url?: SystemMessageRoute['url']]

const table: Row[] = [
  ['A2 A5 A6 A7 A8 A9 B1 B4 B5 B7 B9 C1', 'group', 0, '/pages/OrderDetails/index?userRole=2&id='],
  ['B6', 'group', 1, '/pages/OrderDetails/index?userRole=0&id='],
  ['A3 B2 B8 E2', 'group', 1, '/pages/ViewOrder/index?id='],
  ['A4', 'group', 0, '/pages/ViewOrder/index?userRole=2&id='],
  ['B3 E1', 'group', 1, '/pages/sirdarHoarding/StockpileDetails?id='],
  ['D9', 'group', 0, '/pages/MyHoarding/StockpileDetails?id='],
  ['E3', 'group', 0],
  ['C2', 'stall', 1, '/pages/ManageStall/index?id='],
  ['C3', 'stall', 1, '/pages/StallOrderdetails/index?stallId='],
  ['C4 C6 C7', 'stall', 0, '/pages/StallOrderDetail/index?userRole=2&id='],
  ['C5', 'stall', 1, '/pages/StallOrderDetail/index?userRole=0&id='],
  ['C8 C9', 'club'],
  ['D7', 'draw', 1, '/pages/Thrusting/Detail?id='],
  ['D8', 'draw', 0, '/pages/Thrusting/Detail?id='],
  ['Y1 Y3 Y4', 'shop', 1, '/pages/StoreOrders/index?id='],
  ['Y13', 'shop', 1, '/pages/StoreManagement/index?id=10'],
  ['Y2 Y5 Y6 Y7 Y8 Y9 Y10 Y11 Y12 Y14 Y15 Y16 Y17 Y18', 'shop', 0, '/pages/StoreOrders/index?id='],
]

/** Where a system message leads, by the code that its `title` holds. */
export const systemMessageRoutes: ReadonlyMap<string, SystemMessageRoute> = new Map(
  table.flatMap(([codes, name, type, url]) => codes.split(' ').map((code) => [code, { name, type, url }])),
)

const idOf = ({ extraData }: ChatMessage) => String(extraData.id ?? '')

type Notice = Pick<ChatMessage, 'title' | 'extraData'>

/** The code of a stall is one for its sellers, though buyers get it, too: the message itself may say whom it is for. */
function modeOf({ title, extraData: { IsPersonal } }: Notice): PersonalMode {
  return IsPersonal === 0 || IsPersonal === 1 ? IsPersonal : (systemMessageRoutes.get(title)?.type ?? 0)
}

export const isForSeller = (notice: Notice) => modeOf(notice) === 1

/** Whether the message offers a link. */
export const hasSystemMessageLink = (message: ChatMessage) =>
  message.contentType === 'system' && Boolean(systemMessageRoutes.get(message.title)?.url && idOf(message))

/** Opens the record that the message is about, in the mode that its page needs. */
export async function openSystemMessageLink(message: ChatMessage) {
  const { name, url } = systemMessageRoutes.get(message.title) ?? {}
  const type = modeOf(message)
  if (!url) return
  const id = idOf(message)
  if (!id) return toast('消息走丢了~')
  if (name === 'shop') {
    const isSeller = type === 1
    return openPage('/pages/StoreOrders/index', { id, userRole: isSeller ? 0 : 2, auths: isSeller })
  }
  if (name === 'group') useGroupStore().setIsPersonal(type)
  if (name === 'stall') useStallStore().setIsPersonal(type)
  return openPage(`${url}${encodeURIComponent(id)}`)
}
