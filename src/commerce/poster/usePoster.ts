import { computed, ref } from 'vue'
import { memberRole } from '@/utils/codes'
import { openReport } from '@/utils/openReport'
import type { Id } from '@/utils/sameId'

/** The poster of a shop, built when it is first asked for. Its owner has nothing to report. */
export function usePoster(shop: () => { id?: Id; role?: number } | undefined) {
  const isOpen = ref(false)
  const wasOpened = ref(false)
  const open = () => void (isOpen.value = wasOpened.value = Boolean(shop()?.id))

  const actions = computed(() =>
    shop()?.role === memberRole.owner
      ? []
      : [{ key: 'report', label: '举报', image: '/static/images/profileIcon/report.png' }],
  )
  function report() {
    isOpen.value = false
    return openReport('shop', shop()!.id)
  }

  return { isOpen, wasOpened, open, actions, report }
}
