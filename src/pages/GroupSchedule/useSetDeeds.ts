import { computed, ref, shallowRef, type Ref } from 'vue'
import { getOneGrouponOrder, type PlacedOrder } from '@/api/grouponOrder'
import { countNumGrouponLocant } from '@/api/grouponLocant'
import { riseIndexGrouponSortChart, undoSortGrouponSortChart, type GrouponSortChart } from '@/api/grouponSortChart'
import { toastReason } from '@/api/reasonText'
import { boxName } from '@/areas/groupBuy/adjusted/boxes'
import { askWithRefund } from '@/commerce/orders/refunds'
import { useBusy } from '@/composables/useBusy'
import { confirmDialog, toast, withOverlay } from '@/platform/messages'
import { openPage } from '@/platform/page'
import { groupOrderState, memberRole } from '@/utils/codes'
import { getCodeLabel } from '@/utils/codeTable'
import { sameId, type Id } from '@/utils/sameId'
import { sendOnce } from '@/utils/sendOnce'
import { isCurrentUser } from '@/utils/validate'
import { cellOf, holderName } from './scheduleGrid'
import type { Schedule } from './useSchedule'
import type { ScheduleTool } from './useTools'

const { unpaid, timedOut, cancelled, toDispatch, toShip, shipped, received, done } = groupOrderState
const notGivable: number[] = [unpaid, timedOut, cancelled, toShip, shipped, received, done]

/** What leaders and members do to one set: take it off, hand it over, lift it by cards. */
export function useSetDeeds(schedule: Schedule, groupId: Id, tool: Ref<ScheduleTool | undefined>) {
  const { columns, box, groupBuy, role, isManager, loadBox } = schedule
  const { run } = useBusy()
  const end = () => void (tool.value = undefined)

  function managesAll(wanted: ScheduleTool | undefined) {
    if (wanted === 'rise') return false
    // No helper gives away what a member has paid for.
    return wanted === 'transfer' ? role.value === memberRole.owner : isManager.value
  }
  /** What lies in stock has been bought for its member: only a leader still takes it off. */
  const isKept = ({ orderStatus }: GrouponSortChart) => orderStatus >= toDispatch
  const mayAct = (slot: GrouponSortChart) =>
    managesAll(tool.value) || (isCurrentUser(slot.userId) && !(tool.value === 'undo' && isKept(slot)))

  /** Why none of the user's own sets in this box would bear the tool's mark. */
  function hindrance(wanted: ScheduleTool) {
    if (managesAll(wanted)) return undefined
    const own = columns.value!.flatMap(({ cells }) =>
      cells.flatMap((slot, row) => (slot && isCurrentUser(slot.userId) ? { ...slot, row } : [])),
    )
    if (!own.length) return '只能操作自己的排表'
    if (wanted === 'rise') return own.every(({ row }) => !row) ? '当前已经是第一排' : undefined
    if (wanted !== 'undo' || !own.every(isKept)) return undefined
    const isInStock = own.some(({ orderStatus }) => orderStatus === toDispatch)
    return isInStock ? '商品已在囤货中，请联系团长撤排' : '当前状态不能撤排'
  }
  const goodsNameOf = ({ goodsName, goodsId }: GrouponSortChart) =>
    goodsName || columns.value?.find(({ id }) => sameId(id, goodsId))?.name || ''
  /** As it stands by now. */
  function find({ id }: GrouponSortChart) {
    for (const { cells } of columns.value ?? []) {
      const row = cells.findIndex((slot) => slot && sameId(slot.id, id))
      if (row >= 0) return { slot: cells[row]!, row: row + 1 }
    }
    return undefined
  }

  /** It costs somebody their place: what is asked about is what the server has this second. */
  async function undo(tapped: GrouponSortChart) {
    if (!(await withOverlay('加载中', () => loadBox()))) return
    const slot = tapped.id ? find(tapped)?.slot : tapped
    if (!slot) return toast('该商品已不在排表中')
    const goods = goodsNameOf(slot)
    const { paymentType } = groupBuy.value ?? {}
    const question = isManager.value
      ? `确认撤排【${holderName(slot)}】${boxName(box.value)}-【${goods}】？撤排后无法恢复，请谨慎操作`
      : `确认撤排【${goods}】？撤排后无法恢复，请谨慎操作。`
    // An order may be paid before anybody has looked at its proofs.
    const asked = askWithRefund(question, { paymentType }, true, !isManager.value && '团长')
    if (!(await confirmDialog(asked, { danger: true, confirmText: '确认撤排' }))) return
    if (!slot.id) return toast('未获取到排表记录ID')
    try {
      const isFresh = await withOverlay('操作中', async () => {
        const isGone = async () => (await loadBox({ silent: true })) && !find(slot)
        await sendOnce(undoSortGrouponSortChart(slot.id), isGone)
        end()
        return loadBox({ silent: true })
      })
      toast(isFresh ? '发起撤排成功' : '发起撤排成功，请手动刷新排表')
    } catch (reason) {
      toastReason(reason, '撤排失败，请稍后重试')
    }
  }

  const given = shallowRef<{ slot: GrouponSortChart; order: PlacedOrder }>()
  const isChoosingScope = ref(false)
  /** A transfer of the order has been started before. */
  const isWholeOnly = computed(() => given.value?.order.givenStatus === 1)

  async function askScope(slot: GrouponSortChart) {
    if (notGivable.includes(slot.orderStatus)) {
      return toast(`订单${getCodeLabel('OrderStatus', slot.orderStatus)},无法转单`)
    }
    try {
      const { data: order } = await withOverlay('加载中', () => getOneGrouponOrder(slot.orderId))
      if (!order) return toast('未获取到订单信息')
      given.value = { slot, order }
      isChoosingScope.value = true
    } catch (reason) {
      toastReason(reason, '订单信息获取失败')
    }
  }

  async function transfer(transferType: number) {
    const { slot, order } = given.value!
    // A friend's chat must not carry what else the order holds.
    const { id, orderNo, userName } = order
    const request = {
      orderId: slot.orderId,
      chartId: slot.id,
      transferType,
      grouponId: groupId,
      userName: holderName(slot),
      goodsName: goodsNameOf(slot),
      boxName: boxName(box.value),
      orderDetail: { id, orderNo, userName },
      grouponType: groupBuy.value?.type,
      source: 'Scheduling',
      type: 'groupon',
    }
    isChoosingScope.value = false
    end()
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

  /** Position cards that are left. Where nobody knows, the server decides. */
  const countCards = () =>
    countNumGrouponLocant({ grouponId: groupId, status: 0, valid: 1 }).then(
      ({ data }) => Number(data),
      () => Infinity,
    )

  /** It costs cards: a rise whose answer got lost may have happened, and others rise meanwhile. */
  const rise = (tapped: GrouponSortChart) =>
    run(async () => {
      if (!isCurrentUser(tapped.userId)) return toast('只能操作自己的排表')
      if (!(await withOverlay('加载中', () => loadBox()))) return
      const found = find(tapped)
      if (!found) return toast('该商品已不在排表中')
      const { slot, row } = found
      if (row <= 1) return toast('当前已经是第一排')
      const price = Math.max(1, Number(groupBuy.value?.adjustStandard) || 1)
      if ((await countCards()) < price) return toast('位次卡不足')
      const where = `${boxName(box.value)}-${goodsNameOf(slot)}从第${row}排移动至第${row - 1}排`
      const question = `确认使用${price}张位次卡将${where}？`
      if (!(await confirmDialog(question, { title: '确认修改', confirmText: '确定' }))) return
      const hasRisen = async () => (await loadBox({ silent: true })) && find(slot)?.row === row - 1
      try {
        const isShown = await withOverlay('调整中', async () => {
          await sendOnce(riseIndexGrouponSortChart(cellOf(slot, row)), hasRisen)
          end()
          return loadBox({ silent: true })
        })
        toast(isShown ? '已提升一位' : '调整成功，请手动刷新排表')
      } catch (reason) {
        toastReason(reason, '调整失败，请稍后重试')
      }
    })

  return { act, mayAct, hindrance, isChoosingScope, isWholeOnly, transfer, rise }
}
