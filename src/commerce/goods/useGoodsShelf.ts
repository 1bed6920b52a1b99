import { toastTimeout } from '@/api/reasonText'
import { rowsMoved, useBusy } from '@/composables/useBusy'
import { askDialog, confirmDialog, toast } from '@/platform/messages'
import { goodsMove, shelf, type GoodsMove } from '@/utils/codes'
import { sameId, type Id } from '@/utils/sameId'
import { createAdder } from './createAdder'
import type { GoodsShelfSettings, ShelfGoods } from './goodsShelfSettings'
import { lacksPrice, noPrice } from './figures'
import { movedTo } from './movedTo'
import { useGoodsLists, type GoodsList, type Side } from './useGoodsLists'

/** All that is done to the goods of a shop on the page that lists them. */
export function useGoodsShelf<Row extends ShelfGoods>(shopId: Id, settings: GoodsShelfSettings<Row>) {
  const { texts } = settings
  const lists = useGoodsLists(shopId, settings)
  const { side, categories, reloadCategories, categoryOf, listOf, patch, settle, forget, reload } = lists
  const { run } = useBusy()

  /** Refused, others have changed the goods; without an answer it may have been done: the lists tell. */
  function missed(reason: unknown) {
    toastTimeout(reason)
    void reload()
  }

  /** Sends again what failed. Goods that are gone would fail for ever. */
  const retry = async (id: Id) => {
    if (!(await settle(id))) await reload()
  }

  const make = createAdder<Row>()

  const add = () =>
    run(async () => {
      if (!categories.value?.length && !(await reloadCategories())) return undefined
      const category = categoryOf(side.value)
      if (!category) return void toast('请先添加分类')
      const list = listOf(side.value, category.id)
      const create = async () => (await settings.create(shopId, category.id)).data
      const row = await make(list, create, `${side.value} ${category.id}`).catch(missed)
      if (!row) return undefined
      list.append(row)
      if (texts.added) toast(texts.added)
      return row
    })

  const move = (list: GoodsList<Row>, row: Row, direction: GoodsMove) =>
    run(async () => {
      const at = list.rows.value.findIndex(({ id }) => sameId(id, row.id))
      if (direction === goodsMove.up && at === 0) return
      if (direction === goodsMove.down && at === list.rows.value.length - 1) return
      if (direction === goodsMove.bottom) await list.rest()
      await settle(row.id)
      if (!(await settings.move(row, direction).catch(missed))) return
      list.rows.value = movedTo(list.rows.value, row.id, direction)
      if (direction === goodsMove.top) toast('置顶成功')
      if (direction === goodsMove.bottom && texts.toBottom) toast(texts.toBottom)
    }, rowsMoved)

  const copy = (list: GoodsList<Row>, row: Row) =>
    run(async () => {
      await settle(row.id)
      const copied = await make(list, async () => (await settings.copy(row.id)).data, `copy ${row.id}`).catch(missed)
      if (!copied) return
      list.append(copied)
      if (texts.copied) toast(texts.copied)
    }, rowsMoved)

  const remove = (list: GoodsList<Row>, row: Row, main?: Row) =>
    run(async () => {
      if (row.status === shelf.onSale && texts.stillOnSale) return toast(texts.stillOnSale)
      const question = typeof texts.remove === 'string' ? { text: texts.remove } : texts.remove(row)
      if (!(await askDialog({ danger: true, ...question })).confirm || !(await settings.remove(row.id).catch(missed)))
        return
      if (main) {
        const rest = main.bundlingGoods!.filter(({ id }) => !sameId(id, row.id))
        patch(list, main.id, { bundlingGoods: rest } as unknown as Partial<Row>)
      } else {
        list.remove(row.id)
        // What was bound to it stands on its own now.
        if (row.bundlingGoods?.length) await list.refresh()
      }
      forget(row.id)
      if (texts.removed) toast(texts.removed)
    })

  let isShelving = false

  /** One at a time, from the first tap to the answer: the question of a second one would hide the first. */
  async function shelve(list: GoodsList<Row>, row: Row) {
    if (isShelving) return toast(texts.isShelving)
    isShelving = true
    try {
      await (row.status === shelf.onSale ? takeOffSale(list, row) : putOnSale(list, row))
    } catch (reason) {
      missed(reason)
    } finally {
      isShelving = false
    }
  }

  async function takeOffSale(list: GoodsList<Row>, row: Row) {
    const { goesAlone } = settings
    const alone = !goesAlone || (await goesAlone(row.id)).data
    if (!(await confirmDialog(alone ? texts.takeOffSale : texts.takeBundleOffSale!))) return
    await settle(row.id)
    await settings.takeOffSale(row.id)
    await changeSides(list, row, shelf.waiting)
  }

  async function putOnSale(list: GoodsList<Row>, row: Row) {
    if (!row.name?.trim()) return toast(texts.noName)
    if (!row.filePath) return toast(texts.noPicture)
    const bundle = [row, ...(row.bundlingGoods ?? [])]
    if (bundle.some(lacksPrice)) return toast(noPrice)
    if (!(await confirmDialog(texts.putOnSale))) return
    // A name that the server hasn't got yet would be missing in the shop.
    if ((await Promise.all(bundle.map(({ id }) => settle(id)))).includes(false)) return
    await settings.putOnSale(row.id)
    await changeSides(list, row, shelf.onSale)
  }

  async function changeSides(list: GoodsList<Row>, { id, typeId }: Row, status: Side) {
    const row = list.find(id)
    if (!row) return
    list.remove(id)
    if (texts.shelved) toast(texts.shelved[status])
    const other = listOf(status, typeId!)
    // A list that was never opened gets the row with its first page.
    if (!other.loaded.value) return
    await other.rest()
    other.append({ ...row, status, bundlingGoods: row.bundlingGoods?.map((bound) => ({ ...bound, status })) })
  }

  /** What the card of a row asks for; `main` when the row is bound to it. */
  const cardEvents = (list: GoodsList<Row>, row: Row, main?: Row) => ({
    update: (part: Partial<Row>) => void lists.save(list, row.id, part),
    stock: (residue: number, pieces: number) => void lists.save(list, row.id, { residue } as Partial<Row>, pieces),
    retry: () => void retry(row.id),
    'pin-top': () => void move(list, row, goodsMove.top),
    'pin-bottom': () => void move(list, row, goodsMove.bottom),
    'move-up': () => void move(list, row, goodsMove.up),
    'move-down': () => void move(list, row, goodsMove.down),
    copy: () => void copy(list, row),
    close: () => void remove(list, row, main),
    shelve: () => shelve(list, row),
  })

  return { ...lists, add, remove, retry, cardEvents }
}

export type GoodsShelf<Row extends ShelfGoods> = ReturnType<typeof useGoodsShelf<Row>>
