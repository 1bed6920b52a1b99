import { computed, ref, shallowRef } from 'vue'
import { getOneGrouponOrder, type PlacedOrder } from '@/api/grouponOrder'
import { countNumGrouponLocant } from '@/api/grouponLocant'
import { riseIndexGrouponSortChart, undoSortGrouponSortChart, type GrouponSortChart } from '@/api/grouponSortChart'
import { isOutage, toastReason } from '@/api/reasonText'
import { useBusy } from '@/composables/useBusy'
import { confirmDialog, toast, withOverlay } from '@/platform/messages'
import { openPage } from '@/platform/page'
import { groupOrderState } from '@/utils/codes'
import { getCodeLabel } from '@/utils/codeTable'
import { sameId, type Id } from '@/utils/sameId'
import { isCurrentUser } from '@/utils/validate'
import type { Schedule } from './useSchedule'

const { unpaid, timedOut, cancelled, toShip, shipped, received, done } = groupOrderState
const notGivable: number[] = [unpaid, timedOut, cancelled, toShip, shipped, received, done]

/** What leaders and members do to one set: take it off, hand it over, lift it by cards. */
export function useSetDeeds(schedule: Schedule, groupId: Id) {
  const { columns, box, groupBuy, isManager, loadBox } = schedule
  const { run } = useBusy()
  const tool = ref<'undo' | 'transfer'>()

  const mayAct = (slot: GrouponSortChart) => isManager.value || isCurrentUser(slot.userId)
  const goodsNameOf = ({ goodsName, goodsId }: GrouponSortChart) =>
    goodsName || columns.value?.find(({ id }) => sameId(id, goodsId))?.name || ''
  const rowOf = ({ id }: GrouponSortChart) =>
    Math.max(0, ...(columns.value ?? []).map(({ cells }) => cells.findIndex((slot) => slot && sameId(slot.id, id)) + 1))

  async function undo(slot: GrouponSortChart) {
    const goods = goodsNameOf(slot)
    const question = isManager.value
      ? `确认撤排【${slot.userName}】${box.value?.name ?? ''}-【${goods}】？撤排后无法恢复，请谨慎操作`
      : `确认撤排【${goods}】？撤排后无法恢复，请谨慎操作。`
    if (!(await confirmDialog(question, { title: '提示', confirmText: '确认撤排' }))) return
    const said = await withOverlay('操作中', async () => {
      const reason = await undoSortGrouponSortChart(slot.id).then(
        () => undefined,
        (error: unknown) => error ?? '撤排失败',
      )
      if (reason && !isOutage(reason)) return reason
      const isFresh = await loadBox({ silent: true })
      if (reason && !(isFresh && !rowOf(slot))) return reason
      tool.value = undefined
      return isFresh ? '发起撤排成功' : '发起撤排成功，请手动刷新排表'
    })
    toastReason(said, '撤排失败，请稍后重试')
  }

  const given = shallowRef<{ slot: GrouponSortChart; order: PlacedOrder }>()
  const isChoosingScope = computed({ get: () => Boolean(given.value), set: (on) => on || (given.value = undefined) })

  async function askScope(slot: GrouponSortChart) {
    if (notGivable.includes(slot.orderStatus)) {
      return toast(`订单${getCodeLabel('OrderStatus', slot.orderStatus)},无法转单`)
    }
    try {
      const { data: order } = await withOverlay('加载中', () => getOneGrouponOrder(slot.orderId))
      if (order) given.value = { slot, order }
    } catch (reason) {
      toastReason(reason, '订单信息获取失败')
    }
  }

  async function transfer(transferType: number) {
    const { slot, order } = given.value!
    // A friend's chat must not carry what else the order holds.
    const { id, orderNo, userName, givenStatus, givenRecordId } = order
    const request = {
      ...{ orderId: slot.orderId, chartId: slot.id, transferType, grouponId: groupId, userName: slot.userName },
      ...{ goodsName: goodsNameOf(slot), boxName: box.value?.name ?? '' },
      orderDetail: { id, orderNo, userName, givenStatus, givenRecordId },
      ...{ grouponType: groupBuy.value?.type, source: 'Scheduling', type: 'groupon' },
    }
    given.value = undefined
    tool.value = undefined
    await openPage(
      '/pages/OrderTransfer/index',
      { data: JSON.stringify(request) },
      { events: { updateScheduleEvent: () => void loadBox({ silent: true }) } },
    )
  }

  const act = (slot: GrouponSortChart) =>
    run(async () => {
      if (!mayAct(slot)) return toast('只能操作自己的排表')
      await (tool.value === 'undo' ? undo(slot) : askScope(slot))
    })

  /** The server decides when nobody knows how many cards there are. */
  const hasCards = (price: number) =>
    countNumGrouponLocant({ grouponId: groupId, status: 0, valid: 1 }).then(
      ({ data }) => Number(data) >= price,
      () => true,
    )

  const rise = (slot: GrouponSortChart, row: number, end: () => void) =>
    run(async () => {
      if (!isCurrentUser(slot.userId)) return toast('只能操作自己的排表')
      if (row <= 1) return toast('当前已经是第一排')
      const price = Math.max(1, Number(groupBuy.value?.adjustStandard) || 1)
      if (!(await hasCards(price))) return toast('位次卡不足')
      const where = `${box.value?.name ?? ''}-${goodsNameOf(slot)}从第${row}排移动至第${row - 1}排`
      if (!(await confirmDialog(`确认使用${price}张位次卡将${where}？`, { title: '确认修改', confirmText: '确定' })))
        return
      const said = await withOverlay('调整中', async () => {
        const reason = await riseIndexGrouponSortChart(slot).then(
          () => undefined,
          (error: unknown) => error ?? '调整失败',
        )
        if (reason && !isOutage(reason)) return reason
        end()
        const isFresh = await loadBox({ silent: true })
        const hasRisen = isFresh && rowOf(slot) === row - 1
        if (reason && !hasRisen) return reason
        return hasRisen ? '已提升一位' : '调整成功，请手动刷新排表'
      })
      toastReason(said, '调整失败，请稍后重试')
    })

  return { tool, act, mayAct, given, isChoosingScope, transfer, rise }
}
