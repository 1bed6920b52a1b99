import type { GoodsCategory } from '@/api/goods'
import { isOutage, toastTimeout } from '@/api/reasonText'
import type { ApiResponse } from '@/api/request'
import { moved } from '@/composables/useDragSort'
import { useRecord } from '@/composables/useRecord'
import { createQueue } from '@/platform/createQueue'
import { confirmDialog, toast } from '@/platform/messages'
import { sameId, type Id } from '@/utils/sameId'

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
  const inTurn = createQueue()

  /** The list shows it once the server has it. Answers false when nothing has changed. */
  async function send(call: () => Promise<unknown>, done: string) {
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
  }

  /** One change after the other. */
  const save = (call: () => Promise<unknown>, done: string) => inTurn(() => send(call, done))

  /** As it is by now: a change before this one may have renamed it. */
  const latest = (category: Category) => categories.value!.find(({ id }) => sameId(id, category.id)) ?? category

  async function remove({ id }: Category) {
    if (!(await confirmDialog(texts.removeQuestion, { danger: true, confirmText: '删除' }))) return
    await save(() => settings.remove(id), texts.removed)
  }

  /** It stays where it was dropped while the server is asked. */
  async function move(from: number, to: number) {
    const dragged = categories.value![from]!
    function put(place: number) {
      const list = categories.value!
      const at = list.indexOf(latest(dragged))
      if (at >= 0) categories.value = moved(list, at, place)
    }
    put(to)
    await inTurn(async () => {
      // The change before this one has brought the list anew.
      put(to)
      if (await send(() => settings.move({ ...latest(dragged), index: to }), texts.moved)) return
      put(from)
      await reload()
    })
  }

  return { categories, state, reason, reload, save, latest, remove, move }
}

export type CategoryList<Category extends GoodsCategory> = ReturnType<typeof useCategoryList<Category>>
