import { orderViewIn } from '@/commerce/orders/orderView'
import { useGroupStore } from '@/stores/modes'

export const orderView = orderViewIn(useGroupStore)
