import type { LocalNotification } from './notifications'

/** One tap of a seller may tell a buyer of each of their orders, mostly in the same words: that rings once, ms. */
const burst = 60_000

/** What a notification takes the place of, unless that is younger than `burst`: the former one for its page, or its equal. */
export const placeOf = ({ text, page: { address }, standsAlone }: LocalNotification) =>
  standsAlone ? { place: `${address} ${text}`, burst } : { place: address, burst: 0 }

/** Whether what stands there leads to this page, whose own address may say more; without one, whether it leads anywhere. */
export const leadsTo = (place: string, address?: string) =>
  !address || `${address}&`.startsWith(`${place.split(' ')[0]}&`)
