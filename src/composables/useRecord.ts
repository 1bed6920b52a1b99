import { computed, ref, shallowRef, type Ref } from 'vue'
import { isQuiet } from '@/api/quietly'
import { reasonText, toastTimeout } from '@/api/reasonText'
import { onPageRetry } from '@/platform/page'

/**
 * One record from the server with the state of its loading; a failed reload keeps what is shown, unless `isGone` knows from
 * its reason that it no longer holds.
 */
export function useRecord<Data>(
  load: () => Promise<{ data: Data }>,
  isGone: (reason: unknown) => boolean = () => false,
) {
  const data = ref() as Ref<Data | undefined>
  const state = ref<'loading' | 'ready' | 'failed'>('loading')
  /** Of the last answer, if it was none. */
  const failure = shallowRef<{ reason: unknown }>()
  const reason = computed(() => (failure.value ? reasonText(failure.value.reason) : ''))
  /** A figure of 0 has come, too. */
  const isKnown = () => data.value !== undefined && data.value !== null
  let requestId = 0
  /** What was done here since the last request left: its answer may not know of it. */
  let steps: (() => unknown)[] = []

  /** Answers whether it came. */
  async function reload(): Promise<boolean> {
    const asked = ++requestId
    const quiet = isQuiet()
    steps = []
    if (!isKnown() && !quiet) state.value = 'loading'
    try {
      const answer = await load()
      if (asked !== requestId) return false
      if (steps.length && isKnown()) return reload()
      data.value = answer.data
      // Whoever waits for the first one sees it at once.
      for (const step of steps) step()
      state.value = 'ready'
      failure.value = undefined
      return true
    } catch (error) {
      if (asked !== requestId) return false
      failure.value = { reason: error }
      if (isGone(error)) data.value = undefined
      state.value = isKnown() ? 'ready' : 'failed'
      if (isKnown() && !quiet) toastTimeout(error, '加载失败')
      return false
    }
  }
  void reload()
  onPageRetry(() => state.value === 'failed' && reload())

  /**
   * Follows what the user has just done, also before the first answer: a function looks then whether it concerns this
   * record. A later answer still on its way is asked for again.
   */
  function change(part: Partial<Data> | undefined | ((record: Data) => Partial<Data> | undefined)) {
    const step = () => {
      const changed = data.value && (typeof part === 'function' ? part(data.value) : part)
      return changed && Object.assign(data.value!, changed)
    }
    if (step() || (part && !isKnown())) steps.push(step)
  }

  return { data, state, failure, reason, reload, change }
}
