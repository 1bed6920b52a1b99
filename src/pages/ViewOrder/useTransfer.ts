/*
 * Keeps the one order chosen for transfer and passes it on to the transfer page. Choosing replaces
 * the former order, opening sends a request built from it, and cancelling clears it and leaves the
 * mode.
 */
import { shallowRef } from 'vue'
import type { Groupon } from '@/api/groupon'
import type { PlacedOrder } from '@/api/grouponOrder'
import { toast } from '@/platform/messages'
import { openPage } from '@/platform/page'
import { transferScope } from '@/utils/codes'
import { sameId } from '@/utils/sameId'

/** Hands one order to the page that offers it to friends. */
export function useTransfer(groupBuy: () => Groupon | undefined, leave: () => void) {
  const chosen = shallowRef<PlacedOrder>()
  // Compared by id, so an order read again as a new object still counts as chosen.
  const isChosen = ({ id }: PlacedOrder) => !!chosen.value && sameId(id, chosen.value.id)
  // Choosing the chosen order again drops it.
  const choose = (order: PlacedOrder) => void (chosen.value = isChosen(order) ? undefined : order)
  function cancel() {
    chosen.value = undefined
    leave()
  }

  function open() {
    if (!chosen.value) return toast('请选择要转的订单')
    // Friends get no more of it than they need.
    const { id, orderNo, userName, grouponId } = chosen.value
    const request = {
      type: 'groupon',
      source: 'Backstage',
      orderId: id,
      chartId: null,
      transferType: transferScope.listedOrder,
      grouponId,
      grouponType: groupBuy()?.type,
      userName,
      orderDetail: { id, orderNo, userName },
    }
    // The choice stays while that page is open; its closePage event runs cancel, which clears it.
    void openPage('/pages/OrderTransfer/index', { data: request }, { events: { closePage: cancel } })
  }

  return { isChosen, choose, cancel, open }
}
