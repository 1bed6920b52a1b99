import { ref, type Ref } from 'vue'
import { reasonText, toastTimeout } from '@/api/reasonText'
import type { ApiResponse } from '@/api/request'

/** One record from the server with the state of its loading; a failed reload keeps what is shown. */
export function useRecord<Data>(load: () => Promise<ApiResponse<Data>>) {
  const data = ref() as Ref<Data | undefined>
  const state = ref<'loading' | 'ready' | 'failed'>('loading')
  const reason = ref('')
  let requestId = 0

  /** Answers whether it came. */
  async function reload() {
    const asked = ++requestId
    if (!data.value) state.value = 'loading'
    try {
      const answer = await load()
      if (asked !== requestId) return false
      data.value = answer.data
      state.value = 'ready'
      return true
    } catch (error) {
      if (asked !== requestId) return false
      reason.value = reasonText(error)
      state.value = data.value ? 'ready' : 'failed'
      if (data.value) toastTimeout(error, '加载失败')
      return false
    }
  }
  void reload()

  /** Follows what the user has just done. An answer still on its way may not know of it yet, and is dropped. */
  function change(part: Partial<Data> | undefined) {
    if (!part || !data.value) return
    requestId++
    Object.assign(data.value, part)
  }

  return { data, state, reason, reload, change }
}
