import { nextTick, ref, shallowRef } from 'vue'
import type { GoodsSpecification } from '@/api/goods'
import { selectGrouponGoodsSpec } from '@/api/grouponGoodsSpec'
import { isOutage, toastTimeout } from '@/api/reasonText'
import { addShoppingCart, updateSpecShoppingCart, type CartLine, type NewCartLine } from '@/api/shoppingCart'
import { useBusy } from '@/composables/useBusy'
import { emitAppEvent } from '@/platform/events'
import { toast, toastSuccess } from '@/platform/messages'
import { usePage } from '@/platform/page'
import { shelf, shopKind } from '@/utils/codes'
import { sameId, type Id } from '@/utils/sameId'

interface Settings {
  /** All lines that are sold together with one. */
  batchOf: (line: CartLine) => readonly CartLine[]
  /** The line as it is now. */
  changed: (line: CartLine) => unknown
  /** What has come into the cart beside it. */
  added: (line: NewCartLine) => unknown
  /** Waits until the server has every quantity. */
  flush: () => Promise<unknown>
}

/** Another specification of a group-buy's goods: in the place of the chosen one, or beside it. */
export function useSpecificationChange({ batchOf, changed, added, flush }: Settings) {
  const isOpen = ref(false)
  const isNew = ref(false)
  const line = shallowRef<CartLine>()
  const choices = shallowRef<GoodsSpecification[]>([])
  const chosen = shallowRef<GoodsSpecification>()
  const quantity = ref(1)
  const { isOnTop } = usePage()
  /** The line that was tapped, while its specifications are on their way. */
  const awaited = ref<Id>()
  const loading = useBusy()
  const { busy, run } = useBusy()

  const open = (wanted: CartLine, asNew: boolean) =>
    loading.run(async () => {
      if (wanted.status !== shelf.onSale) return toast('商品已被下架')
      awaited.value = wanted.id
      const query = { page: 1, size: 9999, masterId: wanted.goodsId }
      const [answer] = await Promise.all([selectGrouponGoodsSpec(query).catch(toastTimeout), flush()])
      awaited.value = undefined
      const now = batchOf(wanted).find(({ id }) => id === wanted.id)
      if (!answer || !now || !isOnTop()) return
      choices.value = answer.data ?? []
      const current = asNew ? undefined : choices.value.find(({ id }) => sameId(id, now.specId))
      chosen.value = current ?? choices.value[0]
      quantity.value = asNew ? Number(now.initialQuantity) || 1 : now.quantity
      line.value = now
      isNew.value = asNew
      // The sheet has to be there before it can rise.
      await nextTick()
      isOpen.value = true
    })

  function mistake({ initialQuantity: start, limitQuantity: limit }: CartLine) {
    if (quantity.value <= 0) return '请输入正确的购买数量'
    if (Number(chosen.value?.residue ?? 0) < quantity.value) return '库存不足'
    const isOutside = quantity.value < Number(start) || quantity.value > Number(limit)
    return Number(start) && Number(limit) && isOutside ? '购买数量不符合起购限购规则' : ''
  }

  const newLine = ({ originId, goodsId }: CartLine): NewCartLine => ({
    originType: shopKind.groupBuy,
    originId,
    goodsId,
    specId: chosen.value?.id ?? '',
    quantity: quantity.value,
  })

  /** What is sold together with the goods comes along in the new quantity. */
  const addNew = (old: CartLine) => {
    const others = batchOf(old).filter(({ goodsId }) => !sameId(goodsId, old.goodsId))
    const lines = [...others.map((other) => ({ ...other, quantity: quantity.value })), newLine(old)]
    return addShoppingCart(lines, old.originId, shopKind.groupBuy)
  }

  const move = (old: CartLine) =>
    updateSpecShoppingCart({ ...newLine(old), id: old.id, batchId: old.batchId }, old.originId, shopKind.groupBuy)

  const confirm = () =>
    run(async () => {
      const old = line.value!
      const wrong = mistake(old)
      if (wrong) return toast(wrong)
      const answer = await (isNew.value ? addNew(old) : move(old)).catch((reason) => {
        toastTimeout(reason, '请求超时，请刷新购物车查看')
        if (!isOutage(reason)) return
        // It may have worked, and a second try would double the goods.
        isOpen.value = false
        emitAppEvent('cart-outdated')
      })
      if (!answer) return
      toastSuccess(isNew.value ? '加购成功' : '切换规格成功')
      isOpen.value = false
      if (isNew.value) return added(newLine(old))
      if (!chosen.value) return
      const { id: specId, name: specName, filePath, price, residue } = chosen.value
      changed({
        ...old,
        specId,
        specName,
        price,
        residue,
        filePath: filePath || old.goodsPic,
        quantity: quantity.value,
      })
    })

  return { isOpen, isNew, line, choices, chosen, quantity, awaited, busy, open, confirm }
}
