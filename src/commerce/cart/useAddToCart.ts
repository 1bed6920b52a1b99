import { computed, nextTick, ref, shallowRef } from 'vue'
import type { Goods, GoodsOnSale, GoodsSpecification } from '@/api/goods'
import { isOutage, toastTimeout } from '@/api/reasonText'
import type { ApiResponse } from '@/api/request'
import { addShoppingCart, type CartLine, type NewCartLine, type ShopKind } from '@/api/shoppingCart'
import { hasSpecifications } from '@/commerce/goods/figures'
import { rowsMoved } from '@/composables/useBusy'
import { emitAppEvent } from '@/platform/events'
import { toast, toastSuccess } from '@/platform/messages'
import { sameId, type Id } from '@/utils/sameId'
import { boundsOf } from './batchRules'
import { flushQuantities } from './useCartQuantities'

/** What differs between the kinds of shops. */
export interface AddingRules {
  /** Has a most that one buyer takes. */
  isLimited: (goods: Goods) => boolean
  /** Frozen specifications can't be chosen. Elsewhere the till refuses them. */
  barsFrozen?: boolean
  /** The till alone compares what lies in the cart with the stock. */
  ignoresCart?: boolean
  noQuantity: string
}

interface Settings {
  originType: ShopKind
  originId: Id
  rules: AddingRules
  selectSpecifications: (masterId: Id) => Promise<ApiResponse<GoodsSpecification[]>>
  /** What lies in the cart already. */
  inCart: () => readonly CartLine[]
  /** Ends once that is up to date. */
  isCartRead: () => Promise<unknown>
  /** What has to come along before the lines can be sent, one after another. */
  missing: (goodsIds: readonly Id[]) => Promise<GoodsOnSale | undefined>
  added: () => unknown
}

const mostPieces = 9999

/** Sold only together with a goods, in the same quantity. */
const boundTo = (goods: GoodsOnSale) => goods.bundlingGoods?.[0]

/** One goods after another is confirmed in a sheet; then all of them go into the cart in one call, or none. */
export function useAddToCart(settings: Settings) {
  const { rules } = settings
  const isOpen = ref(false)
  const busy = ref(false)
  const goods = shallowRef<GoodsOnSale>()
  const choices = shallowRef<GoodsSpecification[]>([])
  const chosen = shallowRef<GoodsSpecification>()
  const quantity = ref(1)
  const bounds = ref({ min: 1, max: 999 })
  /** Goes along with the goods before it, in its quantity. */
  const isBound = ref(false)
  /** Has just taken the place of the one before: the second half of a double tap must not confirm it unseen. */
  const isNew = ref(false)
  /** Has been tapped, but its specifications are still on their way. */
  const awaited = shallowRef<GoodsOnSale>()
  let tapped: GoodsOnSale
  let pending: NewCartLine[] = []
  let turning = 0

  const limits = computed(() => {
    if (!goods.value || !rules.isLimited(goods.value)) return undefined
    return { start: Number(goods.value.initialQuantity) || 1, limit: Number(goods.value.limitQuantity) }
  })
  const isBarred = ({ freeze }: GoodsSpecification) => Boolean(rules.barsFrozen && freeze)
  const stocked = computed(() => chosen.value ?? goods.value)
  const cartLinesOf = (test: (line: CartLine) => boolean) => settings.inCart().filter(test)
  const piecesOf = (lines: readonly CartLine[]) => lines.reduce((sum, line) => sum + Number(line.quantity), 0)

  function fitTo(row: GoodsOnSale) {
    const bundle = [row, boundTo(row)].filter((one) => one !== undefined)
    const limited = bundle.filter(rules.isLimited)
    const stock = hasSpecifications(row) ? mostPieces : Math.min(...bundle.map(({ residue }) => Number(residue ?? 0)))
    if (!limited.length) {
      quantity.value = 1
      bounds.value = { min: 1, max: stock }
      return
    }
    const { start, limit } = boundsOf(limited)
    const before = piecesOf(cartLinesOf((line) => sameId(line.goodsId, row.id)))
    const max = Math.max(0, limit - before)
    quantity.value = Math.min(before >= start ? 1 : start - before, max)
    bounds.value = { min: quantity.value, max: bundle.length > 1 ? Math.min(max, stock) : max }
  }

  /** The sheet shows a goods only together with its specifications: nobody confirms one with those of another. */
  async function turnTo(row: GoodsOnSale, bound = false) {
    const mine = ++turning
    busy.value = true
    awaited.value = row
    try {
      const answer = hasSpecifications(row) ? await settings.selectSpecifications(row.id) : undefined
      // How many more one may take depends on what was added a moment ago.
      if ([row, boundTo(row)].some((one) => one && rules.isLimited(one))) await settings.isCartRead()
      if (mine !== turning) return
      const before = pending.find(({ goodsId }) => sameId(goodsId, row.id))
      choices.value = answer?.data ?? []
      // In place of a specification that is gone by now the user chooses another: none is slipped in.
      chosen.value = choices.value.find((choice) => !isBarred(choice) && (!before || sameId(choice.id, before.specId)))
      goods.value = row
      isBound.value = bound
      if (!bound) fitTo(row)
      if (!bound && before) quantity.value = Math.min(before.quantity, bounds.value.max)
      if (isOpen.value) {
        isNew.value = true
        setTimeout(() => (isNew.value = false), rowsMoved)
      }
      // The sheet has to be there before it can rise.
      await nextTick()
      isOpen.value = true
    } catch (reason) {
      if (mine === turning) toastTimeout(reason)
    } finally {
      if (mine === turning) {
        busy.value = false
        awaited.value = undefined
      }
    }
  }

  function open(row: GoodsOnSale) {
    // Another tap would only ask again, and on a slow line the sheet would never come.
    if (sameId(awaited.value?.id, row.id)) return
    pending = []
    tapped = row
    return turnTo(row)
  }

  function close() {
    turning++
    pending = []
    awaited.value = undefined
    busy.value = isOpen.value = false
  }

  /** Why there are not enough pieces, together with those that lie in the cart already. */
  function shortage({ residue: left }: Pick<Goods, 'residue'>, isSame: (line: CartLine) => boolean) {
    const wanted = quantity.value
    if (Number(left ?? 0) < wanted) return '库存不足'
    const same = cartLinesOf(isSame)
    const isOver = same.some(({ residue }) => Number(residue ?? 0) < piecesOf(same) + wanted)
    return !rules.ignoresCart && isOver ? '购物车数量已超出库存' : ''
  }

  function mistake() {
    const row = goods.value!
    const wanted = quantity.value
    const { min, max } = bounds.value
    if (wanted <= 0) return rules.noQuantity
    if (hasSpecifications(row) && !chosen.value) return '请选择可购买的规格'
    const short = shortage(stocked.value!, (line) =>
      chosen.value ? sameId(line.specId, chosen.value.id) : sameId(line.goodsId, row.id),
    )
    if (short) return short
    // Its quantity can't be changed any more once it shows.
    const bound = boundTo(row)
    const boundShort = bound && !hasSpecifications(bound) && shortage(bound, (line) => sameId(line.goodsId, bound.id))
    if (boundShort) return `「${bound.name}」${boundShort}`
    return rules.isLimited(row) && (wanted < min || wanted > max) ? '购买数量不符合起购限购规则' : ''
  }

  async function confirm() {
    if (busy.value) return toast('正在加购，请稍候')
    const row = goods.value!
    const wrong = mistake()
    if (wrong) return toast(wrong)
    const { originType, originId } = settings
    const line = { originType, originId, goodsId: row.id, specId: chosen.value?.id ?? null, quantity: quantity.value }
    pending = [...pending.filter((one) => !sameId(one.goodsId, row.id)), line]

    const bound = boundTo(row)
    if (bound) return turnTo(bound, true)
    const mine = ++turning
    busy.value = true
    const missing = await settings.missing(pending.map(({ goodsId }) => goodsId))
    if (mine !== turning) return
    if (missing) return turnTo(missing)
    await send(mine)
  }

  async function send(mine: number) {
    const lines = pending
    // One that arrived later would take the new pieces out again.
    await flushQuantities()
    try {
      await addShoppingCart(lines, settings.originId, settings.originType)
      toastSuccess('加购成功')
      settings.added()
      if (mine === turning) close()
    } catch (reason) {
      toastTimeout(reason)
      if (isOutage(reason)) {
        // Without an answer the goods may be there: the cart shows it, and a second try would double them.
        settings.added()
        if (mine === turning) close()
      } else {
        // What was refused has changed or is gone: the shop shows it, and the sheet begins again with what is left.
        emitAppEvent('cart-outdated')
        if (mine === turning) await turnTo(tapped)
      }
    }
  }

  return {
    isOpen,
    busy,
    goods,
    choices,
    chosen,
    stocked,
    quantity,
    bounds,
    isBound,
    isNew,
    isBarred,
    limits,
    awaited,
    open,
    close,
    confirm,
  }
}
