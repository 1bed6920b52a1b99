/*
 * Loads the list whenever another goods object is put into `form`, and looks up the chosen name by
 * its `typeId`; `choose` opens the picker without waiting for an answer.
 */
import { computed, ref, watch, type Ref } from 'vue'
import type { Goods, GoodsCategory } from '@/api/goods'
import type { ApiResponse } from '@/api/request'
import { sameId } from '@/utils/sameId'

/** The categories among which a goods' editor chooses. Where they didn't come, opening the picker asks again. */
export function useCategoryChoice<Row extends Goods>(
  form: Ref<Row | undefined>,
  select: (goods: Row) => Promise<ApiResponse<GoodsCategory[]>>,
) {
  const categories = ref<GoodsCategory[]>([])
  const isChoosing = ref(false)

  // A failed request leaves the list as it was. `form` must hold goods by the time this runs.
  const load = async () =>
    void (categories.value = (await select(form.value!).catch(() => undefined))?.data ?? categories.value)
  watch(form, (goods) => goods && void load())

  function choose() {
    isChoosing.value = true
    if (!categories.value.length) void load()
  }

  const name = computed(() => categories.value.find(({ id }) => sameId(id, form.value?.typeId))?.name)

  return { categories, isChoosing, load, choose, name }
}
