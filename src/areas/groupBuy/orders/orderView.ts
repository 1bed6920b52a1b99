import { orderViewIn } from '@/commerce/orders/orderView'
import { useGroupStore } from '@/stores/modes'

// Who helps to run a group-buy is no stranger to it: what they order there they can't take back.
export const orderView = orderViewIn(useGroupStore, ['取消订单'])
