import type { GrouponGoods } from '@/api/grouponGoodsMaster'
import { adjustmentOf, rounded } from '@/commerce/goods/adjustment'

/**
 * A goods of a box. Servers know its unit price alone; what it costs more or less than the average of its box is worked
 * out whenever a goods arrives, and turned into a price again whenever it leaves. Nothing is bound to it.
 */
export interface AdjustedGoods extends Omit<GrouponGoods, 'bundlingGoods'> {
  /** Yuan. */
  adjustPrice: number
}

type Average = number | string | null | undefined

const hasPrice = ({ price }: GrouponGoods) => String(price ?? '').trim() !== '' && Number.isFinite(Number(price))

export function readAdjustedGoods(goods: GrouponGoods & { adjustPrice?: number }, average: Average): AdjustedGoods {
  const price = hasPrice(goods) ? rounded(goods.price) : rounded(rounded(average) + rounded(goods.adjustPrice))
  return { ...goods, price, adjustPrice: adjustmentOf(price, average) }
}

export const unitPrice = (adjustment: unknown, average: Average) => rounded(rounded(average) + rounded(adjustment))

export function writeAdjustedGoods({ adjustPrice, ...goods }: AdjustedGoods, average: Average): GrouponGoods {
  return { ...goods, price: unitPrice(adjustPrice, average) }
}

/** The adjustment stays when the average of the box changes; the price follows. */
export const repriceAdjustedGoods = (goods: AdjustedGoods, average: Average): AdjustedGoods => ({
  ...goods,
  adjustPrice: rounded(goods.adjustPrice),
  price: unitPrice(goods.adjustPrice, average),
})

/** No goods costs less than nothing. */
export const adjustmentBounds = (average: Average) => ({ min: -Math.abs(rounded(average)) || 0, max: 99999.99 })

/** Below this average one of the goods would cost less than nothing. */
export const smallestAverage = (goods: readonly Pick<AdjustedGoods, 'adjustPrice'>[]) =>
  Math.max(0, ...goods.map(({ adjustPrice }) => -rounded(adjustPrice)))
