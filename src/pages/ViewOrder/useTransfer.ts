import { ref } from 'vue'
import type { Groupon } from '@/api/groupon'
import { getOneGrouponOrder, type PlacedOrder } from '@/api/grouponOrder'
import { toastTimeout } from '@/api/reasonText'
import { useBusy } from '@/composables/useBusy'
import { toast } from '@/platform/messages'
import { openPage, usePage } from '@/platform/page'
import { transferScope } from '@/utils/codes'
import { sameId, type Id } from '@/utils/sameId'

/** Hands one order to the page that offers it to friends. */
export function useTransfer(groupBuy: () => Groupon | undefined, leave: () => void) {
  const chosen = ref<Id>()
  const isChosen = ({ id }: PlacedOrder) => chosen.value !== undefined && sameId(id, chosen.value)
  const choose = (order: PlacedOrder) => void (chosen.value = isChosen(order) ? undefined : order.id)
  function cancel() {
    chosen.value = undefined
    leave()
  }

  const { isOnTop } = usePage()
  const { busy, run } = useBusy()
  const open = () =>
    run(async () => {
      if (chosen.value === undefined) return toast('请选择要转的订单')
      // A list may not know that another admin has offered it already. Friends get no more of it than they need.
      const order = (await getOneGrouponOrder(chosen.value).catch(toastTimeout))?.data
      if (!order || !isOnTop()) return
      const { id, orderNo, userName, givenStatus, givenRecordId } = order
      const request = {
        type: 'groupon',
        source: 'Backstage',
        orderId: id,
        chartId: null,
        transferType: transferScope.listedOrder,
        grouponId: order.grouponId,
        grouponType: groupBuy()?.type,
        userName,
        orderDetail: { id, orderNo, userName, givenStatus, givenRecordId },
      }
      await openPage('/pages/OrderTransfer/index', { data: request }, { events: { closePage: cancel } })
    })

  return { isChosen, choose, cancel, open, busy }
}
