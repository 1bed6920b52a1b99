import type { PersonalStoreOrderPay } from '@/api/personalStoreOrder'
import { storeOrderState, storeState } from '@/utils/codes'
import { getCodeLabel } from '@/utils/codeTable'

const { unpaid, restDue, paid, toShip, shipped, received, done, timedOut, cancelled } = storeOrderState

/** The tabs of all lists of store orders; null shows every order. */
export const storeOrderTabs = {
  全部: null,
  待支付: unpaid,
  待补尾款: restDue,
  已支付: paid,
  待发货: toShip,
  待收货: shipped,
  已收货: received,
  已完成: done,
  已关闭: timedOut,
  已取消: cancelled,
}

/** Nothing will come of it any more. */
export const isClosed = ({ status }: { status: number }) => status === timedOut || status === cancelled

/** Who collects by own codes says themselves what has arrived, until the goods are on their way. */
export const isSetByHand = ({ status }: { status: number }) => ([unpaid, restDue, paid] as number[]).includes(status)
export const statesByHand = [unpaid, paid].map((value) => ({ value, label: getCodeLabel('ShopOrderStatus', value) }))

export const isNodePaid = ({ status }: PersonalStoreOrderPay) => status === 2

/** The store above what was bought there. */
export const storeHead = ({ storeName, storeStatus }: { storeName: string; storeStatus: number }) => ({
  name: storeName,
  state: getCodeLabel('ShopStatus', storeStatus),
  isOpen: storeStatus === storeState.open,
})
