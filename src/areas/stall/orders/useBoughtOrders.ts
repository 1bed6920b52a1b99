import { ref, shallowRef, watch } from 'vue'
import type { BoothOrder } from '@/api/boothOrder'
import { useShopOrders } from '@/commerce/orders/useShopOrders'
import { stallOrders } from './kind'

type Settings = Parameters<typeof useShopOrders<BoothOrder, never, never>>[1]

/** What somebody has bought at stalls, and the code of one order to hold out there. */
export function useBoughtOrders(own: Pick<Settings, 'titles' | 'shows' | 'select' | 'reader'>) {
  const shown = shallowRef<BoothOrder>()
  const isShowingCode = ref(false)
  function showCode(order: BoothOrder) {
    shown.value = order
    isShowingCode.value = true
  }

  const orders = useShopOrders(stallOrders, { ...own, ways: { 核销码: showCode } })
  // Nobody tells the buyer's phone that the code has been scanned meanwhile.
  watch(isShowingCode, (isOpen) => !isOpen && shown.value && orders.readAgain(shown.value.id))

  return { ...orders, shown, isShowingCode }
}
