import { computed, shallowRef } from 'vue'
import {
  addGrouponDeliveryOrder,
  confirmGrouponDeliveryOrder,
  copyAddressGrouponDeliveryOrder,
  getForUserGrouponDeliveryOrder,
  resetFreightAmountGrouponDeliveryOrder,
  type GrouponDeliveryOrder,
} from '@/api/grouponDeliveryOrder'
import { quietly } from '@/api/quietly'
import type { ReceiveAddress } from '@/api/receiveAddress'
import type { ApiResponse } from '@/api/request'
import { toastTimeout } from '@/api/reasonText'
import { isPayable } from '@/areas/groupBuy/stock/dispatchMoney'
import { useTakenCoupon } from '@/commerce/checkout/useTakenCoupon'
import { useRecord } from '@/composables/useRecord'
import { addressCopy, type AddressCopy } from '@/utils/addressCopy'
import { collection } from '@/utils/codes'
import { plainYuan, toFen } from '@/utils/money'
import { getPhoneType } from '@/utils/payment'

/** Addresses say nothing but ids and texts; a broken one in the page's address is no draft. */
function readDraft(data: string): GrouponDeliveryOrder | undefined {
  try {
    const draft = JSON.parse(data) as GrouponDeliveryOrder | null
    return Array.isArray(draft?.groupDtoList) ? draft : undefined
  } catch {
    return undefined
  }
}

const copyOf = (parcel: GrouponDeliveryOrder) => {
  const { addressId, receivePerson, receivePhone, receiveAddress, receiveAddressDetail } = parcel as AddressCopy
  return { addressId, receivePerson, receivePhone, receiveAddress, receiveAddressDetail }
}

/** A parcel: a draft that comes with the page, or a saved one. */
export function useDispatch({ id, data }: { id?: string; data?: string }) {
  const { data: dispatch, ...record } = useRecord<GrouponDeliveryOrder | undefined>(async () => {
    if (id) {
      const answer = await getForUserGrouponDeliveryOrder(id)
      void copyAddressGrouponDeliveryOrder(id).then(
        ({ data: address }) => takeOver(address),
        () => undefined,
      )
      return answer
    }
    const draft = readDraft(data ?? '')
    if (!draft) throw new Error('排发订单不存在')
    return { data: draft } as ApiResponse<GrouponDeliveryOrder>
  })

  const { takeCoupon, checkCoupon } = useTakenCoupon(dispatch)

  /** What the server has kept of the address stands above what lists say, unless another has been chosen by now. */
  function takeOver(address: Partial<AddressCopy> | null) {
    if (heading.value || isMoved) return
    const kept = Object.entries(address ?? {}).filter(([, value]) => value)
    if (dispatch.value) Object.assign(dispatch.value, Object.fromEntries(kept))
  }

  let isMoved = false
  /** Where the parcel is to go while the freight for there is on its way. */
  const heading = shallowRef<AddressCopy>()
  const shown = computed(() => dispatch.value && { ...dispatch.value, ...heading.value })

  /** Changes the parcel as a whole, or not at all. Only the newest change counts. */
  async function changeFor(address: AddressCopy, ask: (isNewest: () => boolean) => Promise<GrouponDeliveryOrder>) {
    heading.value = address
    const isNewest = () => heading.value === address
    try {
      const changed = await ask(isNewest)
      if (!isNewest()) return
      isMoved = true
      Object.assign(dispatch.value!, changed)
      checkCoupon(toFen(changed.freightAmount))
    } catch (reason) {
      if (isNewest()) toastTimeout(reason)
    } finally {
      if (isNewest()) heading.value = undefined
    }
  }

  /** Sends the parcel elsewhere, with the freight for there. */
  function sendTo(address: ReceiveAddress) {
    const chosen = addressCopy(address)
    return changeFor(chosen, async (isNewest) => {
      const { data: freight } = await resetFreightAmountGrouponDeliveryOrder({ ...dispatch.value!, ...chosen })
      const changed = { ...dispatch.value!, ...chosen, ...sumsWith(dispatch.value!, toFen(freight)) }
      // Paid by code, it has been saved long ago: another address has to be saved, too.
      const isSaved = changed.id && changed.paymentType === collection.ownCodes
      if (isSaved && isNewest()) await addGrouponDeliveryOrder({ ...changed, phoneType: getPhoneType(), payType: 1 })
      return changed
    })
  }

  /** Paid or called off from elsewhere, it shows that. Otherwise what has been chosen here stays. */
  async function followEnd() {
    const answer = id && (await quietly(() => getForUserGrouponDeliveryOrder(id)).catch(() => undefined))
    if (answer && !isPayable(answer.data)) record.change(answer.data)
  }

  /** The parcel may cost another sum by now: its page shows that, with the same address and coupon. */
  function refused() {
    const { id, groupDtoList } = dispatch.value!
    const goods = groupDtoList.flatMap((group) => group.pendingDeliveryDto.map((item) => item.id))
    const address = copyOf(dispatch.value!)
    void changeFor(address, async () => {
      const read = () => (id ? getForUserGrouponDeliveryOrder(id) : confirmGrouponDeliveryOrder(goods))
      const { data: now } = await quietly(read)
      if (id && !isPayable(now)) return now
      const isThere = JSON.stringify(copyOf(now)) === JSON.stringify(address)
      const moved = { ...now, ...address }
      const askFreight = () => resetFreightAmountGrouponDeliveryOrder(moved)
      const freight = isThere ? now.freightAmount : (await quietly(askFreight)).data
      const { couponId, couponAmount } = dispatch.value!
      return { ...moved, couponId, couponAmount, ...sumsWith(now, toFen(freight)) }
    })
  }

  function sumsWith({ totalAmount, freightAmount }: GrouponDeliveryOrder, freight: number) {
    return {
      totalAmount: plainYuan(toFen(totalAmount) - toFen(freightAmount) + freight),
      freightAmount: plainYuan(freight),
    }
  }

  return {
    dispatch,
    shown,
    ...record,
    isAsking: computed(() => !!heading.value),
    sendTo,
    takeCoupon,
    refused,
    followEnd,
  }
}
