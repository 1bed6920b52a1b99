import { shallowRef } from 'vue'
import type { ApiResponse } from '@/api/request'
import { useAskedAction } from '@/composables/useAskedAction'
import { onPageRetry, onPageShow } from '@/platform/page'
import type { Id } from '@/utils/sameId'

/** Who helps to run a shop, read each time the page shows: they are added on a page of their own. */
export function useAdmins<Admin extends { id: Id }>(calls: {
  select: () => Promise<Pick<ApiResponse<Admin[]>, 'data'>>
  remove: (id: Id) => Promise<ApiResponse>
  question?: string
}) {
  const admins = shallowRef<Admin[]>([])
  const load = async () => void (admins.value = (await calls.select()).data ?? [])
  const look = () => void load().catch(() => undefined)
  onPageShow(look)
  onPageRetry(() => admins.value.length || look())

  const { act } = useAskedAction()
  const remove = ({ id }: Admin) =>
    act({
      title: '移除管理员',
      question: calls.question ?? '确定要移除管理员吗？',
      call: () => calls.remove(id),
      done: '移除成功',
      then: load,
      failed: look,
    })

  return { admins, remove }
}
