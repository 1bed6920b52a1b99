import { orderViewIn } from '@/commerce/orders/orderView'
import { useStallStore } from '@/stores/modes'

export const orderView = orderViewIn(useStallStore)
