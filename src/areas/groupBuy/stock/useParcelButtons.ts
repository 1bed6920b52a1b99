import type { GrouponDeliveryOrder, Parcel } from '@/api/grouponDeliveryOrder'
import { buttonsFor, type BarButton } from '@/commerce/orders/buttonsFor'
import type { OrderSide } from '@/commerce/orders/orderKind'
import { useAskedAction } from '@/composables/useAskedAction'
import { rowsMoved } from '@/composables/useBusy'
import { useSlowTap } from '@/composables/useSlowTap'
import { dispatchState } from '@/utils/codes'
import { parcels, type ParcelWay } from './kind'

interface Settings {
  side: OrderSide
  onPage?: boolean
  /** Opens the parcel from a list, and pays on its page. */
  pay?: (parcel: Parcel) => unknown
  /** What the list or the page does itself, by the words on its buttons. */
  ways?: Partial<Record<ParcelWay, (parcel: Parcel) => unknown>>
  /** A step has brought the parcel to this state. */
  moved: (parcel: Parcel, status: number) => unknown
  /** A step was refused, or has left the parcel where it was: something else about it may have changed. */
  follow: () => unknown
}

/** What can be done with a parcel now, in a list or on its page. */
export function useParcelButtons({ side, onPage = false, pay, ways = {}, moved, follow }: Settings) {
  const { act } = useAskedAction(rowsMoved)
  const { slow, take } = useSlowTap()

  return (dispatch: GrouponDeliveryOrder): BarButton[] => {
    // A draft offers nothing but its payment, which needs no id.
    const parcel = { ...(dispatch as Parcel), status: dispatch.deliveryStatus ?? dispatchState.unpaid }
    const deedOf = (name: string) => `${name} ${parcel.id}`
    return buttonsFor(parcels, parcel, { side }, onPage, {
      send: (name, { to, ...call }) =>
        act({
          ...call,
          deed: deedOf(name),
          always: true,
          then: () => (typeof to === 'number' ? moved(parcel, to) : onPage && follow()),
          failed: follow,
        }),
      pay: () => pay?.(parcel),
      ways,
    }).map(({ text, main, act: work }) => ({
      text,
      main,
      busy: slow.value === deedOf(text),
      act: () => take(deedOf(text), work),
    }))
  }
}
