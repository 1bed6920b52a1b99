import { getOneBoothOrder, type BoothOrder } from '@/api/boothOrder'
import { useShopOrders, type ShopOrderSettings } from '@/commerce/orders/useShopOrders'
import { toast } from '@/platform/messages'
import { stallOrderState } from '@/utils/codes'
import { orderSteps, type OrderStepName } from './orderSteps'

export type StallOrderList = Pick<
  ShopOrderSettings<BoothOrder, OrderStepName>,
  'titles' | 'shows' | 'select' | 'viewer'
>

/** Orders of stalls in tabs, with what can be done to each at once. */
export const useStallOrders = (own: StallOrderList) =>
  useShopOrders({
    ...own,
    readOne: getOneBoothOrder,
    page: '/pages/StallOrderDetail/index',
    steps: orderSteps,
    after: { 取消订单: stallOrderState.cancelled, 确认收货: stallOrderState.done },
  })

export const cannotDelete = () => toast('删除订单开发中')
