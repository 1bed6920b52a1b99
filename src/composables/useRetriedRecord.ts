import { watch } from 'vue'
import { quietly } from '@/api/quietly'
import { isOutage } from '@/api/reasonText'
import { usePageShown } from '@/platform/page'
import { getAccessToken } from '@/stores/session'
import { later } from '@/utils/later'
import { useRecord } from './useRecord'

const pause = 5000

/**
 * A record whose place on the page has no word for a failure and no button. It is asked for again, quietly: when the page
 * shows again, and on a dead line every few seconds while it shows. `everyShow` does the former for one that has come, too.
 */
export function useRetriedRecord<Data>(load: () => Promise<{ data: Data }>, { everyShow = false } = {}) {
  const record = useRecord(load)
  const { failure } = record
  const retry = () => void quietly(record.reload)
  const isLineDead = () => isOutage(failure.value?.reason)

  const shown = usePageShown()
  // A guest whom the server has refused was asked to sign in: once is enough.
  const isWorthIt = () => (failure.value ? isLineDead() || getAccessToken() : everyShow)
  watch(shown, (now) => now && isWorthIt() && retry())
  watch([failure, shown], (_, __, onEnd) => {
    if (shown.value && isLineDead()) onEnd(later(pause, retry))
  })

  return record
}
