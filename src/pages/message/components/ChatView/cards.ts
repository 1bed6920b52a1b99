import { parseJson } from '@/platform/http'
import { toast } from '@/platform/messages'
import { openPage, type PagePath } from '@/platform/page'
import { isRecord, type ChatMessage } from '@/utils/chatStorge'

/** What a card's record holds. It was written on somebody else's phone, so that any of it may be missing. */
interface CardContent {
  userName?: string
  orderNo?: string
  orderDetail?: { orderNo?: string } | null
  givenRecordId?: string | number
  tranferRecordId?: string | number
  groupId?: string | number
  shareId?: string | number
}

interface Card {
  icon: 'swap' | 'gift'
  title?: string
  text: string
  open: () => unknown
}

function readContent({ contentText }: ChatMessage): CardContent {
  // Nearly every message is a plain text, and failing to parse one is slow.
  const content = typeof contentText === 'string' ? contentText.startsWith('{') && parseJson(contentText) : contentText
  return isRecord(content) ? content : {}
}

const transferTitle = '【转单通知】'
const transferText = (name: string, orderNo: string | undefined) => `转发了${name}的订单：${orderNo || ''}`

/** What a card shows and opens; nothing for a message that is no card. */
export function cardOf(message: ChatMessage): Card | undefined {
  const { userName, orderDetail, orderNo, ...ids } = readContent(message)
  const name = userName || '这里是昵称'
  const openTransfer = (path: PagePath, id: CardContent['givenRecordId']) => () =>
    id ? openPage(path, { id }) : toast('转单信息不存在')

  switch (message.contentType) {
    case 'transfer':
      return {
        icon: 'swap',
        title: transferTitle,
        text: transferText(name, orderDetail?.orderNo),
        open: openTransfer('/pages/OrderTransferReceipt/index', ids.givenRecordId),
      }
    case 'shopTransfer':
      return {
        icon: 'swap',
        title: transferTitle,
        text: transferText(name, orderNo),
        open: openTransfer('/pages/StoreOrderTransfer/index', ids.tranferRecordId),
      }
    case 'groupShare': {
      const { groupId, shareId } = ids
      return {
        icon: 'gift',
        text: '您收到了一条拼团助力，',
        open: () =>
          groupId && shareId
            ? openPage('/pages/GroupOrderdetails/index', { groupId, shareId })
            : toast('助力信息不完整'),
      }
    }
    default:
      return undefined
  }
}

/** What "copy" puts on the clipboard. */
export function messageCopyText(message: ChatMessage): string {
  if (message.contentType === 'transfer') {
    const { userName, orderDetail } = readContent(message)
    return `${transferTitle}\n${transferText(userName || '对方', orderDetail?.orderNo)}\n点击查看`
  }
  return typeof message.contentText === 'string' ? message.contentText : ''
}
