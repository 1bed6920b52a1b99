import type { ReceiveAddress } from '@/api/receiveAddress'
import { openPage } from '@/platform/page'

/** Opens the user's addresses; the one they tap comes back, and this page with it. Nothing comes when they just go back. */
export const pickAddress = (take: (address: ReceiveAddress) => unknown) =>
  openPage('/pages/ShippingAddress/index', { type: 'check' }, { events: { loadAddress: take } })
