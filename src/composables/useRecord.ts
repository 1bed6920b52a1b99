import { ref, shallowRef } from 'vue'
import { reasonText } from '@/api/reasonText'
import type { ApiResponse } from '@/api/request'

/** One record from the server with the state of its loading; a failed reload keeps what is shown. */
export function useRecord<Data>(load: () => Promise<ApiResponse<Data>>) {
  const data = shallowRef<Data>()
  const state = ref<'loading' | 'ready' | 'failed'>('loading')
  const reason = ref('')
  let question = 0

  async function reload() {
    const asked = ++question
    if (!data.value) state.value = 'loading'
    try {
      const answer = await load()
      if (asked !== question) return
      data.value = answer.data
      state.value = 'ready'
    } catch (error) {
      if (asked !== question) return
      reason.value = reasonText(error)
      state.value = data.value ? 'ready' : 'failed'
    }
  }
  void reload()

  return { data, state, reason, reload }
}
