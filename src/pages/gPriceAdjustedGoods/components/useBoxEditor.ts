import { ref, shallowRef } from 'vue'
import { addGrouponGoodsType, type GrouponGoodsType } from '@/api/grouponGoodsType'
import { toastFailure, toastTimeout } from '@/api/reasonText'
import { arePricesBehind, boxChange, type BoxValues } from '@/areas/groupBuy/adjusted/changeBox'
import { selectCategories } from '@/areas/groupBuy/categories'
import { useBusy } from '@/composables/useBusy'
import { toast } from '@/platform/messages'
import type { Id } from '@/utils/sameId'

/**
 * The popup that adds a box or changes one: it stays, with what was typed, until the server has all of it. `settle` saves
 * first what else was changed: a price that arrives after the new average would undo it.
 */
export function useBoxEditor(grouponId: Id, changed: () => unknown, settle?: () => Promise<unknown>) {
  const isOpen = ref(false)
  /** The box that is changed; none while one is added. */
  const box = shallowRef<GrouponGoodsType>()
  let change: ReturnType<typeof boxChange> | undefined
  let hasTried = false

  function open(of?: GrouponGoodsType) {
    box.value = of
    change = of && boxChange(grouponId, of)
    hasTried = false
    isOpen.value = true
  }

  const readBoxes = async () => (await selectCategories(grouponId)).data ?? []

  /** The first box is the one that can't be deleted. */
  async function add({ name, averagePrice }: BoxValues) {
    const before = await readBoxes()
    const index = before.length
    const isIn = (boxes: GrouponGoodsType[]) => boxes.some((one) => one.name === name)
    try {
      await addGrouponGoodsType({
        grouponId,
        name,
        averagePrice,
        index,
        adjustPrice: 0,
        isDefault: index ? 0 : 1,
      })
    } catch (reason) {
      // Its answer may have got lost, and a second try is refused for the name.
      if (isIn(before) || !isIn(await readBoxes())) throw reason
    }
  }

  const { busy, run } = useBusy()
  const save = (values: BoxValues) =>
    run(async () => {
      hasTried = true
      try {
        await settle?.()
        const wrong = await (change ? change(values) : add(values))
        if (wrong) return toast(wrong)
      } catch (reason) {
        return change ? toastFailure(reason, '修改失败，请稍后重试') : toastTimeout(reason)
      }
      toast(change ? '修改成功' : '添加成功')
      isOpen.value = false
      await changed()
    })

  function cancel() {
    isOpen.value = false
    if (!hasTried) return
    if (box.value && arePricesBehind(box.value.id)) toast('部分商品价格可能还未更新，请再次保存')
    // Half of it may have been saved: the page shows what is.
    changed()
  }

  return { isOpen, box, busy, open, save, cancel }
}
