import type { ButtonOf } from '@/commerce/orders/orderKind'
import { orderViewIn } from '@/commerce/orders/orderView'
import { useGroupStore } from '@/stores/modes'
import type { groupOrders } from './kind'

// Who helps to run a group-buy is no stranger to it: what they order there they can't take back.
export const orderView = orderViewIn<ButtonOf<typeof groupOrders>>(useGroupStore, ['取消订单'])
