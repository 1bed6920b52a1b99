import { ref } from 'vue'
import { additionallyChargeGroupon, type AdditionalCharge } from '@/api/groupon'
import {
  batchInsertMarkContentGrouponOrder,
  updateOrderStatusGrouponOrder,
  type OrderMark,
  type PlacedOrder,
} from '@/api/grouponOrder'
import { isOutage, toastTimeout } from '@/api/reasonText'
import type { ApiResponse } from '@/api/request'
import { useBusy } from '@/composables/useBusy'
import { toast } from '@/platform/messages'
import type { Id } from '@/utils/sameId'

interface Options {
  grouponId: () => Id
  ticked: () => readonly PlacedOrder[]
  /** "All" was ticked. */
  isAll: () => boolean
  /** Reads the orders again, as they are now. */
  renew: () => Promise<unknown>
  /** Ends the mode. */
  leave: () => void
}

export type BatchSheet = 'mark' | 'charge' | 'status'

/**
 * What a sheet decides, done to every ticked order. The sheet stays until it has worked. Without an answer nobody knows:
 * it closes, and the orders are read again, so that they tell.
 */
export function useBatchActions({ grouponId, ticked, isAll, renew, leave }: Options) {
  const sheet = ref<BatchSheet>()
  const { busy, run } = useBusy()

  const send = (call: (ids: Id[]) => Promise<ApiResponse>, done: string) =>
    run(async () => {
      const ids = ticked().map(({ id }) => id)
      if (!ids.length) {
        sheet.value = undefined
        return void toast('请选择要操作的订单')
      }
      try {
        await call(ids)
      } catch (reason) {
        toastTimeout(reason)
        if (!isOutage(reason)) return
        sheet.value = undefined
        return void (await renew())
      }
      toast(done)
      sheet.value = undefined
      leave()
      await renew()
      return true
    })

  const mark = (one: OrderMark) =>
    send(
      (ids) => batchInsertMarkContentGrouponOrder({ grouponId: grouponId(), ids, markContent: JSON.stringify([one]) }),
      '标记成功',
    )
  const charge = (one: Pick<AdditionalCharge, 'addType' | 'amount' | 'remark'>) =>
    send(
      (orderIds) => additionallyChargeGroupon({ ...one, orderIds, isAll: isAll(), grouponId: grouponId() }),
      '操作成功',
    )
  const setStatus = (status: number) => send((ids) => updateOrderStatusGrouponOrder({ status, ids }), '操作成功')

  return { sheet, busy, mark, charge, setStatus }
}
