import { selectForGrouponOwnerGrouponDeliveryOrder, type Parcel } from '@/api/grouponDeliveryOrder'
import { usePagedList } from '@/composables/usePagedList'
import { dispatchState } from '@/utils/codes'
import type { Id } from '@/utils/sameId'

const { toShip, shipped, received, cancelled, done } = dispatchState

const parcels = (query: { deliveryStatus: number } | { deliveryStatusList: number[] }) =>
  usePagedList<Parcel>({
    load: (page, size) => selectForGrouponOwnerGrouponDeliveryOrder({ page, size, ...query }),
  })

/** The parcels that members have asked for, by how far they are. */
export function useParcelLists() {
  const lists = {
    toShip: parcels({ deliveryStatus: toShip }),
    onItsWay: parcels({ deliveryStatusList: [shipped, received] }),
    done: parcels({ deliveryStatus: done }),
    cancelled: parcels({ deliveryStatus: cancelled }),
  }
  const listOf: Record<number, (typeof lists)['toShip']> = {
    [toShip]: lists.toShip,
    [shipped]: lists.onItsWay,
    [received]: lists.onItsWay,
    [done]: lists.done,
    [cancelled]: lists.cancelled,
  }

  /** A parcel is further than its row says. The list that it goes to loads on its next visit. */
  function move(id: Id, deliveryStatus: number) {
    const to = listOf[deliveryStatus]
    for (const list of Object.values(lists)) if (list !== to) list.remove(id)
    if (to?.find(id)) to.change(id, { deliveryStatus })
    else to?.reset()
  }

  return { ...lists, move }
}
