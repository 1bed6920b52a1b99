import { computed, nextTick, ref, shallowRef } from 'vue'
import type { GoodsOnSale, GoodsSpecification } from '@/api/goods'
import { isOutage, toastTimeout } from '@/api/reasonText'
import type { ApiResponse } from '@/api/request'
import { addShoppingCart, type CartLine, type NewCartLine, type ShopKind } from '@/api/shoppingCart'
import { hasSpecifications } from '@/commerce/goods/figures'
import { rowsMoved } from '@/composables/useBusy'
import { emitAppEvent } from '@/platform/events'
import { toast, toastSuccess } from '@/platform/messages'
import { sameId, type Id } from '@/utils/sameId'
import { boundsToAdd, boundTo, mistakeIn, type AddingRules } from './batchRules'
import { flushQuantities } from './useCartQuantities'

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
      if (!bound) {
        bounds.value = boundsToAdd(row, settings.inCart(), rules)
        quantity.value = before ? Math.min(before.quantity, bounds.value.max) : bounds.value.min
      }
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

  async function confirm() {
    if (busy.value) return toast('正在加购，请稍候')
    const row = goods.value!
    const wanted = { goods: row, chosen: chosen.value, quantity: quantity.value }
    const wrong = mistakeIn(wanted, bounds.value, settings.inCart(), rules)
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
        if (mine !== turning) return
        // What came along is chosen anew: it may be what was refused.
        pending = lines.filter(({ goodsId }) => sameId(goodsId, tapped.id))
        await turnTo(tapped)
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
