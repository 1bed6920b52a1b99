import type { Booth } from '@/api/booth'
import type { QueueTile } from '@/areas/stall/QueueTiles.vue'
import { openPage } from '@/platform/page'
import { memberRole, stallKind } from '@/utils/codes'

/** What a buyer finds at a stall: its goods, and their own place in its line. */
export function buyerTiles({ id: stallId, type, mySerialNo }: Booth): QueueTile[] {
  const goods: QueueTile = {
    title: '查看制品',
    picture: '/static/images/Stall/Products.png',
    go: () => openPage('/pages/StallOrderdetails/index', { stallId }),
  }
  if (type !== stallKind.queue) return [goods]
  return [
    { title: '我的号码', count: { now: mySerialNo } },
    goods,
    {
      title: '查看排号',
      picture: '/static/images/process/queue-verify.png',
      go: () => openPage('/pages/StallQueueDetails/index', { stallId }),
    },
  ]
}

/** What the people of a stall need for its line; its code is its owner's to show. */
export function sellerTiles({ id, type, currSerialNo, maxQueueNum }: Booth, role: number): QueueTile[] {
  const isQueue = type === stallKind.queue
  const code: QueueTile = {
    title: '分享动态码',
    picture: '/static/images/Stall/QRcode.png',
    go: () => openPage('/pages/StallCenter/ShareQrcode', { id, type }),
  }
  return [
    ...(isQueue ? [{ title: '当前排号', count: { now: currSerialNo, of: maxQueueNum } }] : []),
    ...(role === memberRole.owner && type !== stallKind.open ? [code] : []),
    ...(isQueue
      ? [
          {
            title: '管理排号',
            picture: '/static/images/process/queue-verify.png',
            go: () => openPage('/pages/StallManageQueues/index', { id }),
          },
        ]
      : []),
  ]
}
