import { transOrderGrouponSortChart } from '@/api/grouponSortChart'
import { startTransferOrderGrouponOrder } from '@/api/grouponOrder'
import { startTransferOrderPersonalStoreOrder } from '@/api/personalStoreOrder'
import type { ApiResponse } from '@/api/request'
import { transferScope } from '@/utils/codes'
import type { Id } from '@/utils/sameId'

/** Which order is to be handed over, as the page that opens this one says it. */
interface OrderTransferRequest {
  type?: 'groupon' | 'shop'
  source?: 'Backstage' | 'Scheduling' | 'ShopOrder'
  orderId: Id
  chartId?: Id | null
  /** A value of `transferScope`. */
  transferType?: number
  grouponId?: Id
  userName?: string
  goodsName?: string
  boxName?: string
  orderDetail?: {
    id?: Id
    orderNo?: string
    userName?: string
    tranferRecordId?: Id
  }
}

export function readRequest(data: string): OrderTransferRequest {
  for (const read of [decodeURIComponent, String]) {
    try {
      const request: unknown = JSON.parse(read(data))
      if (request && typeof request === 'object') return request as OrderTransferRequest
    } catch {
      // As it came, then.
    }
  }
  return { orderId: '' }
}

export function questionFor({ transferType, boxName, goodsName, userName, orderDetail }: OrderTransferRequest) {
  return Number(transferType) === transferScope.oneGoods
    ? `确认将【${boxName}】的商品${goodsName}的转单给好友吗?`
    : `确认将【${orderDetail?.userName ?? userName ?? ''}】的订单${orderDetail?.orderNo ?? ''}的转单链接分享给好友吗?`
}

/** A card for the chat. It lies on friends' phones: of the order it tells no more than it shows. */
export interface TransferCard {
  type: 'transfer' | 'shopTransfer'
  content: object
}

interface Kind {
  /** Also where a transfer is under way, if the order doesn't tell which: the answer does. */
  start: (request: OrderTransferRequest) => Promise<ApiResponse<Id>>
  card: (request: OrderTransferRequest, recordId: Id) => TransferCard
}

export const transferKinds: Record<NonNullable<OrderTransferRequest['type']>, Kind> = {
  groupon: {
    start: ({ source, orderId, chartId = null, transferType = transferScope.listedOrder, grouponId }) =>
      source === 'Scheduling'
        ? transOrderGrouponSortChart({ orderId, chartId, transferType, grouponId })
        : startTransferOrderGrouponOrder(orderId),
    card({ orderDetail, ...request }, givenRecordId) {
      const { id, orderNo, userName = request.userName } = orderDetail ?? {}
      const order = { id, orderNo, userName, givenStatus: 1, givenRecordId }
      return { type: 'transfer', content: { ...request, userName, givenRecordId, orderDetail: order } }
    },
  },
  shop: {
    start: ({ orderId }) => startTransferOrderPersonalStoreOrder(orderId),
    card({ orderDetail }, tranferRecordId) {
      const { id, orderNo, userName } = orderDetail ?? {}
      return { type: 'shopTransfer', content: { id, orderNo, userName, tranferRecordId } }
    },
  },
}
