import { ref, shallowRef, watch } from 'vue'
import type { BoothOrder } from '@/api/boothOrder'
import { buyerButtons } from './orderButtons'
import { cannotDelete, useStallOrders, type StallOrderList } from './useStallOrders'

/** What somebody has bought at stalls, and the code of one order to hold out there. */
export function useBoughtOrders(own: StallOrderList) {
  const orders = useStallOrders(own)
  const { take, openOrder, readAgain } = orders

  const shown = shallowRef<BoothOrder>()
  const isShowingCode = ref(false)
  function showCode(order: BoothOrder) {
    shown.value = order
    isShowingCode.value = true
  }
  // Nobody tells the buyer's phone that the code has been scanned meanwhile.
  watch(isShowingCode, (isOpen) => !isOpen && shown.value && readAgain(shown.value.id))

  const buttonsOf = (order: BoothOrder) =>
    buyerButtons(order, {
      取消订单: () => take('取消订单', order),
      继续支付: () => openOrder(order),
      核销码: () => showCode(order),
      确认收货: () => take('确认收货', order),
      删除订单: cannotDelete,
    })

  return { ...orders, buttonsOf, shown, isShowingCode }
}
