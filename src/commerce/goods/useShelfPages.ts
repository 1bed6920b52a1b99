import { useBusy } from '@/composables/useBusy'
import { openPage, type PageQuery } from '@/platform/page'
import { shelf as shelfState } from '@/utils/codes'
import type { Id } from '@/utils/sameId'
import type { ShelfGoods } from './goodsShelfSettings'
import type { GoodsShelf } from './useGoodsShelf'

type ShelfPage = 'EditProduct' | 'EditCategory' | 'BatchPage' | 'ImportGroupData'

/** Leads from the goods page of a shop to those that stand in the same folder, and hears what they have changed. */
export function useShelfPages<Row extends ShelfGoods>(
  shelf: GoodsShelf<Row>,
  settings: {
    folder: 'GroupCommodity' | 'Products' | 'StoreProducts'
    /** How the query of these pages names the shop. */
    shop: PageQuery
    update?: () => unknown
  },
) {
  const { folder, shop, update = () => void shelf.reload() } = settings
  const { run } = useBusy()

  const open = (page: ShelfPage, query: PageQuery = {}, events = {}) =>
    openPage(`/pages/${folder}/${page}`, { ...shop, ...query }, { events: { update, ...events } })

  /** The next page reads what has been typed here, so it is saved first. */
  const editGoods = (id: Id) =>
    run(async () => {
      await shelf.settle(id)
      const saved = (fields: (keyof Row)[]) => {
        shelf.forget(id, fields)
        update()
      }
      await open('EditProduct', { id }, { saved })
    })

  const openBatch = () =>
    run(async () => {
      const typeId = shelf.categoryOf(shelf.side.value)?.id
      if (typeId === undefined) return
      if (await shelf.settleInView()) await open('BatchPage', { status: shelf.side.value, typeId })
    })

  /** What was imported waits in the default category: anywhere else people would miss it, and import it again. */
  function showImported() {
    shelf.side.value = shelfState.waiting
    shelf.chosen[shelfState.waiting] = shelf.categories.value?.find(({ isDefault }) => isDefault)?.id
    update()
  }
  const openImport = () => open('ImportGroupData', {}, { update: showImported })

  return { open, openImport, editGoods, openBatch }
}
