import { quietly } from '@/api/quietly'
import { useRecord } from '@/composables/useRecord'
import { onAppEvent } from '@/platform/events'
import type { Id } from '@/utils/sameId'
import type { PlaceHelpersSettings } from './helpers'

/** Who helps to run a place. */
export function usePlaceHelpers({ selectHelpers }: PlaceHelpersSettings, placeId: Id) {
  const helpers = useRecord(() => selectHelpers(placeId))
  onAppEvent('place-changed', () => void quietly(helpers.reload))
  return helpers
}
