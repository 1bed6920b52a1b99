import { computed, watch } from 'vue'
import type { ApiResponse } from '@/api/request'
import { useRecord } from '@/composables/useRecord'

/**
 * The figures at the head of somebody's centre, by their labels. What the answer leaves out is 0. Where buyer and seller
 * have figures of their own, they are asked for anew when `mode` changes.
 */
export function useCenterFigures<Data extends object>(
  load: () => Promise<ApiResponse<Data | null>>,
  names: () => Record<string, keyof Data>,
  mode: () => unknown = () => undefined,
) {
  const { data: figures, state, reload } = useRecord(load)
  watch(mode, () => {
    figures.value = undefined
    void reload()
  })
  const counts = computed(() =>
    Object.entries(names()).map(([label, name]) => ({
      label,
      count: state.value === 'ready' ? Number(figures.value?.[name] ?? 0) : undefined,
    })),
  )
  return { figures, counts, reload }
}
