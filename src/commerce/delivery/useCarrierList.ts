import { ref } from 'vue'
import { selectLogisticsCompany, type LogisticsCompany } from '@/api/logisticsCompany'
import { usePagedList } from '@/composables/usePagedList'

/** Carriers to choose from, all of them or those with a word in their names. It comes when it is first asked for. */
export function useCarrierList(end: 'short page' | 'never' = 'short page') {
  const typed = ref('')
  let wanted = ''
  const list = usePagedList<LogisticsCompany>({
    load: (page, size) => selectLogisticsCompany({ page, size, companyName: wanted }),
    size: 20,
    end,
    keyOf: ({ companyCode }) => companyCode,
    emptyFirst: true,
  })

  function search() {
    wanted = typed.value.trim()
    return list.refresh()
  }

  return { ...list, typed, search }
}
