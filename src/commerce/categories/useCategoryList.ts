import type { GoodsCategory } from '@/api/goods'
import { isOutage, toastTimeout } from '@/api/reasonText'
import type { ApiResponse } from '@/api/request'
import { useBusy } from '@/composables/useBusy'
import { moved } from '@/composables/useDragSort'
import { useRecord } from '@/composables/useRecord'
import { confirmDialog, toast } from '@/platform/messages'
import type { Id } from '@/utils/sameId'

interface CategoryListSettings<Category> {
  select: () => Promise<ApiResponse<Category[]>>
  remove: (id: Id) => Promise<ApiResponse>
  /** To its new `index`. */
  move: (category: Category) => Promise<ApiResponse>
  texts: { removeQuestion: string; removed: string; moved: string }
  /** Called also when the page has been left by then, which an event would not be. */
  onChanged: () => void
}

/** The categories of a shop, each change of which is saved at once. */
export function useCategoryList<Category extends GoodsCategory>(settings: CategoryListSettings<Category>) {
  const { texts, onChanged } = settings
  const { data: categories, state, reason, reload } = useRecord(settings.select)
  const { run } = useBusy()

  /** One change at a time; the list shows it once the server has it. Answers false when nothing has changed. */
  const save = (call: () => Promise<unknown>, done: string) =>
    run(async () => {
      let isSure = true
      try {
        await call()
        toast(done)
      } catch (error) {
        toastTimeout(error)
        // Without an answer nobody knows whether it was done: the list tells.
        if (!isOutage(error)) return false
        isSure = false
      }
      onChanged()
      return (await reload()) || isSure
    })

  async function remove({ id }: Category) {
    if (!(await confirmDialog(texts.removeQuestion, { danger: true, confirmText: '删除' }))) return
    await save(() => settings.remove(id), texts.removed)
  }

  /** It stays where it was dropped while the server is asked. */
  async function move(from: number, to: number) {
    const before = categories.value!
    categories.value = moved(before, from, to)
    const isMoved = await save(() => settings.move({ ...before[from]!, index: to }), texts.moved)
    if (isMoved) return
    categories.value = before
    await reload()
  }

  return { categories, state, reason, reload, save, remove, move }
}

export type CategoryList<Category extends GoodsCategory> = ReturnType<typeof useCategoryList<Category>>
