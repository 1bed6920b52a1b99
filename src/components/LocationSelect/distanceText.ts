import type { Spot } from '@/api/map'
import type { Position } from '@/platform/location'
import { getDistanceMeters } from '@/utils/validate'

/** How far a spot is from the phone; empty when nobody knows where the phone is. */
export function distanceText({ distance, location }: Spot, phone?: Position) {
  const known = distance === undefined || distance === '' ? undefined : Number(distance)
  const metres = known ?? (phone && getDistanceMeters(`${phone.longitude},${phone.latitude}`, location))
  if (metres === undefined || Number.isNaN(metres)) return ''
  return metres >= 1000 ? `${(metres / 1000).toFixed(2)}千米` : `${Math.round(metres)}米`
}
