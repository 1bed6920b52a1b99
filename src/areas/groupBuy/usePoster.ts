import { computed, ref } from 'vue'
import type { Groupon } from '@/api/groupon'
import { openPage } from '@/platform/page'
import { memberRole } from '@/utils/codes'

/** A group-buy's poster, built when it is first asked for. Its leader has nothing to report. */
export function usePoster(groupBuy: () => Partial<Pick<Groupon, 'id' | 'role'>> | undefined) {
  const isOpen = ref(false)
  const wasOpened = ref(false)
  const open = () => void (isOpen.value = wasOpened.value = Boolean(groupBuy()?.id))

  const actions = computed(() =>
    groupBuy()?.role === memberRole.owner ? [] : [{ key: 'report', label: '举报', icon: 'flag' as const }],
  )
  function report() {
    isOpen.value = false
    return openPage('/pages/Report/index', { reportType: 5, reportId: groupBuy()!.id })
  }

  return { isOpen, wasOpened, open, actions, report }
}
