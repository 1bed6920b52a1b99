import { watch } from 'vue'
import { quietly } from '@/api/quietly'
import { isOutage } from '@/api/reasonText'
import { usePageShown } from '@/platform/page'
import { getAccessToken } from '@/stores/session'
import { later } from '@/utils/later'
import { useRecord } from './useRecord'

const firstPause = 5000
/** A server that is overloaded refuses at once, and all phones would keep it down. */
const longestPause = 60_000

/**
 * A record whose place on the page has no word for a failure and no button. It is asked for again, quietly: when the page
 * shows again, and on a dead line ever more seldom while it shows. `everyShow` does the former for one that has come, too.
 */
export function useRetriedRecord<Data>(load: () => Promise<{ data: Data }>, { everyShow = false } = {}) {
  const record = useRecord(load)
  const { failure } = record
  const retry = () => void quietly(record.reload)
  const isLineDead = () => isOutage(failure.value?.reason)

  const shown = usePageShown()
  // A guest whom the server has refused was asked to sign in: once is enough.
  const isWorthIt = () => (failure.value ? isLineDead() || getAccessToken() : everyShow)
  let pause = firstPause
  watch(shown, (now) => {
    pause = firstPause
    if (now && isWorthIt()) retry()
  })
  function retryLater() {
    pause = Math.min(pause * 2, longestPause)
    retry()
  }
  watch([failure, shown], (_, __, onEnd) => {
    if (!failure.value) pause = firstPause
    if (shown.value && isLineDead()) onEnd(later(pause, retryLater))
  })

  return record
}
