import { computed } from 'vue'
import type { ApiResponse } from '@/api/request'
import { useRecord } from '@/composables/useRecord'
import type { Id } from '@/utils/sameId'

/** One answer with figures. What it lacks is 0; what has not come at all is not. */
export function useFigures(shopId: Id | undefined, load: (shopId: Id) => Promise<ApiResponse<object | null>>) {
  const { data, state, reload } = useRecord(async () => {
    const figures = shopId ? (await load(shopId)).data : null
    return { data: figures ?? {} } as ApiResponse<object>
  })
  return {
    figure: (field: string) => Number((data.value as Record<string, unknown> | undefined)?.[field]) || 0,
    failed: computed(() => state.value === 'failed'),
    reload,
  }
}
